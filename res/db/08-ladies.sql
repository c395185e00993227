-- Ladies. hobby: 1 music, 2 chess, 3 painting. hero: the one that she strengthens most, 0 all alike. The last character of her name is her portrait.
CREATE TEMP TABLE lady(id INTEGER, name TEXT, qua INTEGER, hobby INTEGER, hero INTEGER, way TEXT, desc TEXT);
INSERT INTO lady VALUES
  (1, '柳如烟', 1, 1, 0, '集市', '集市琴楼的歌者，曲终人不散。'),
  (2, '苏小棋', 1, 2, 0, '集市', '街头摆棋的少女，三年未逢敌手。'),
  (3, '秋采薇', 1, 3, 0, '集市', '画扇为生，扇面上总有一只蝴蝶。'),
  (4, '白素心', 2, 1, 0, '集市', '医馆之女，箫声可安人心。'),
  (5, '叶知秋', 2, 2, 0, '集市', '一叶落而知天下秋。'),
  (6, '江映月', 2, 3, 0, '集市', '渔家女儿，最会画江上明月。'),
  (7, '温若兰', 3, 1, 0, '求见', '太守之女，琴艺名动三州。'),
  (8, '商青鸾', 3, 2, 0, '求见', '商队的女主人，算盘与棋子一样快。'),
  (9, '楼晚晴', 3, 3, 0, '求见', '雨过天晴时，她总在城楼作画。'),
  (10, '花红缨', 4, 1, 2000203, '求见', '将门之女，鼓声一响三军振奋。'),
  (11, '冷归雪', 4, 2, 2000204, '求见', '雪夜叩关的人，与守关人有约。'),
  (12, '颜明珠', 4, 3, 2000201, '求见', '画中白马栩栩如生，骑者却从不回头。'),
  (13, '虞清商', 5, 1, 2000304, '在线活动', '长风过处，必有清商一曲。'),
  (14, '纪隐霜', 5, 2, 2000305, '在线活动', '棋局与战局，她都看得比别人远三步。'),
  (15, '文照影', 5, 3, 2000306, '在线活动', '照见山河的一支画笔。'),
  (16, '凤昭仪', 5, 1, 0, '赛季', '宫中乐师之首，乐声能引百鸟。'),
  (17, '元明璃', 6, 2, 1000101, '国家', '魏国公主，一子可定边疆。'),
  (18, '诸葛灵羽', 6, 3, 1000201, '国家', '画得出八阵图的女子。');
CREATE TABLE cfg_female_hero AS SELECT id AS fhid, name AS fh_name, qua AS fh_qua, 'lady_' || id AS fh_index, 3000 + id AS fh_itemid, hobby AS fh_hobby,
  1 + qua / 2 AS fh_allure,
  CASE WHEN hero > 2000000 THEN hero ELSE 0 END AS fh_hid_ex, CASE WHEN hero BETWEEN 1 AND 2000000 THEN hero ELSE 0 END AS fh_state_hero_hid,
    '74|' || (qua * 2) AS visit_hero_price, qua * 10 AS fh_piece_add, desc AS fh_desc,
  way AS fh_desc1, qua BETWEEN 3 AND 4 AS is_market_inner, CASE WHEN qua >= 5 THEN 2 ELSE 1 END AS shopstep FROM lady;
INSERT INTO cfg_item SELECT 3000 + id, name || '的信物', qua, 9, '集齐信物，便能与' || name || '相伴。', '', '', 0, 0, 0, 999, 0 FROM lady;
INSERT INTO art SELECT 'hero', 'lady_' || id, substr(name, -1), '#a33b52' FROM lady;

CREATE TABLE cfg_female_hero_qua AS SELECT lv AS fh_qua, lv * 10 AS need_item_count FROM levels WHERE lv <= 6;
-- What she adds at each quality: attack, defence and aptitude for any hero; more for the one she is bound to.
CREATE TABLE cfg_female_hero_ability AS SELECT id AS fhid, lv AS fh_qua, id * 100 + lv AS add_id, CASE WHEN hero > 2000000 THEN id * 100 + 50
  ELSE 0 END AS add_id_sp,
  CASE WHEN hero > 2000000 AND lv > qua THEN id * 100 + 50 + lv ELSE 0 END AS add_id_sp_inc FROM lady, levels WHERE lv BETWEEN qua AND 6;
INSERT INTO cfg_hero_common_ability SELECT add_id, column1, CASE column1 WHEN 100 THEN 250 * fh_qua + 50 * (fhid > 12) ELSE 40 * fh_qua END
  FROM cfg_female_hero_ability, (VALUES (10), (20), (100));
INSERT INTO cfg_hero_common_ability SELECT DISTINCT add_id_sp, column1, column2 FROM cfg_female_hero_ability, (VALUES (50, 120), (61, 120), (100, 1500))
  WHERE add_id_sp > 0;
INSERT INTO cfg_hero_common_ability SELECT add_id_sp_inc, column1, column2 * fh_qua FROM cfg_female_hero_ability, (VALUES (50, 30), (100, 450))
  WHERE add_id_sp_inc > 0;
CREATE TABLE cfg_female_hero_skill AS SELECT s.lv AS skill_type, l.lv AS skill_lv, a.column1 AS ability_type, pick('红袖添香,共剪西窗,琴瑟和鸣', s.lv) AS ability_name,
  a.column2 AS ability_desc, a.column3 * s.lv * l.lv AS ability_value
  FROM levels s, levels l, (VALUES (10, '攻击', 15), (20, '防御', 15), (40, '兵力', 40)) a WHERE s.lv <= 3 AND l.lv <= 10;

-- Intimacy: keepsakes add to it, the better the pair fits the more; with it come children.
CREATE TABLE cfg_female_hero_flv AS SELECT lv, lv * lv * 100 AS need_exp, lv / 4 AS max_son_count FROM levels WHERE lv <= 20;
CREATE TABLE cfg_female_add_exp AS SELECT itemid, '1' AS add_type, pick('20,100,450,2000', itemid % 10) + 0 AS base_exp, 1 + (itemid - 4000) / 10 AS need_hobby
  FROM cfg_item WHERE item_type = 4;
CREATE TABLE cfg_female_add_exp_rate AS SELECT lv - 1 AS "index", 8000 + lv * 2000 AS rate FROM levels WHERE lv <= 8;
CREATE TABLE cfg_female_love_action(id INTEGER, type INTEGER, love_action TEXT);
INSERT INTO cfg_female_love_action VALUES
  (1, 0, '{M}与{W}泛舟湖上，一曲未终，月已中天。亲密度+{X}'),
  (2, 0, '{W}为{M}缝补战袍，针脚细密如星。亲密度+{X}'),
  (3, 0, '{M}折来一枝早梅，{W}插在了书案上。亲密度+{X}'),
  (4, 0, '{M}与{W}对弈三局，有人悄悄让了一子。亲密度+{X}'),
  (5, 0, '雨夜，{W}撑伞到营门外等{M}归来。亲密度+{X}'),
  (101, 1, '{M}与{W}在旧书中发现一张图纸。亲密度+{X}'),
  (102, 1, '{W}带着{M}拜访一位老匠人，得赠一物。亲密度+{X}'),
  (103, 1, '{M}与{W}在河边救起一位商人，商人执意酬谢。亲密度+{X}');
-- A child helps at home, or grows up to be a hero or a lady.
CREATE TABLE cfg_hero_son AS SELECT lv AS hsid, pick('2000304,2000305,2000005,2000201,2000203,2000006,2000001,2000002,2000004', lv) + 0 AS need_hid, 0 AS need_fhid,
  1 + (lv - 1) % 3 AS hs_type,
  COALESCE(h_name, fh_name, pick('顾小风,,,裴小白,,,林小云', lv)) AS hs_name, fhid IS NULL AS hs_sex, COALESCE("index", fh_index, 'child_' || lv) AS "index",
    8000 + lv AS add_id,
  COALESCE(h_id, 0) AS add_hid, COALESCE(fhid, 0) AS add_fhid FROM levels LEFT JOIN cfg_hero ON h_id = 2000100 + (lv + 1) / 3 AND lv % 3 = 2 LEFT
    JOIN cfg_female_hero ON fhid = lv * 2 / 3 AND lv % 3 = 0 WHERE lv <= 9;
INSERT INTO cfg_hero_common_ability SELECT add_id, pick('10,20,30', hs_type) + 0, 60 + hsid * 10 FROM cfg_hero_son;
INSERT INTO art SELECT 'hero', "index", substr(hs_name, -1), '#b08a2a' FROM cfg_hero_son WHERE hs_type = 1;
CREATE TABLE cfg_hero_son_desc AS SELECT hsid, '{M}与{W}的孩子' || hs_name || '，眉眼间已有将门之风。' AS son_desc FROM cfg_hero_son;
CREATE TABLE cfg_market_point AS SELECT lv AS point, pick('琴楼,茶肆,布庄,书坊,棋社,花市,酒垆,画舫,行宫', lv) AS pname, 1 + (lv - 1) / 3 AS point_level,
  (SELECT group_concat(3000 + id) FROM lady WHERE qua = 1 + (lv - 1) / 3) || ',' || (4000 + (lv - 1) % 3 * 10 + 1) AS tips FROM levels WHERE lv <= 9;
