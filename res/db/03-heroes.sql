-- Heroes. troop: 1 foot, 2 archers, 3 riders; skill: what he is best at, 1 attack, 2 defence, 3 leading many.
-- The first character of his name is his portrait, so no two share a surname but fathers and sons (2000101 on), who have the last one.
-- 1000001 to 1999999 are the famous generals of the states.
CREATE TEMP TABLE people(id INTEGER, name TEXT, qua INTEGER, troop INTEGER, skill INTEGER, desc TEXT);
INSERT INTO people VALUES
  (2000304, '顾长风', 6, 2, 1, '箭出如长风破浪，三军未见其人，先闻弦响。'),
  (2000305, '聂无双', 6, 3, 1, '单骑冲阵七进七出，天下无双。'),
  (2000306, '萧承影', 6, 1, 2, '剑名承影，立于阵前如山不动。'),
  (2000307, '独孤烈', 6, 3, 3, '草原上的孤狼，一声长啸万骑相随。'),
  (2000308, '上官曜', 6, 2, 3, '观星布阵，箭雨落处分毫不差。'),
  (2000309, '慕容朔', 6, 1, 1, '朔风之中持刀而立，一人可当百万师。'),
  (2000201, '裴照夜', 5, 3, 1, '白马银枪，夜袭敌营从不空手而归。'),
  (2000202, '陆沉舟', 5, 2, 2, '破釜沉舟，未尝一败。'),
  (2000203, '霍惊雷', 5, 3, 1, '声若惊雷，敌将闻之丧胆。'),
  (2000204, '燕北辰', 5, 3, 3, '北境名将，守关十年寸土未失。'),
  (2000205, '楚临渊', 5, 1, 2, '临渊不惧，善以少胜多。'),
  (2000206, '秦破阵', 5, 1, 1, '所到之处，无阵不破。'),
  (2000207, '司空朗', 5, 2, 1, '神射手，百步之外可断马缰。'),
  (2000208, '谢听雪', 5, 2, 3, '雪夜抚琴，弹指间退敌千里。'),
  (2000209, '岳横山', 5, 1, 2, '身如铁塔，一夫当关。'),
  (2000210, '沈星河', 5, 2, 1, '箭似流星，弓如满月。'),
  (2000001, '林破云', 4, 3, 1, '枪尖所指，云开雾散。'),
  (2000002, '郭定川', 4, 1, 2, '治水出身，深谙地利。'),
  (2000003, '魏青锋', 4, 1, 1, '三尺青锋，快意恩仇。'),
  (2000004, '江远帆', 4, 2, 3, '江上长大，水战无双。'),
  (2000005, '苏怀远', 4, 2, 2, '儒将风度，谋定而后动。'),
  (2000006, '白千刃', 4, 3, 1, '双刀如雪，来去无踪。'),
  (2000007, '罗振岳', 4, 1, 3, '治军严整，令行禁止。'),
  (2000008, '程万里', 4, 3, 3, '千里奔袭，粮草先行。'),
  (2000009, '雷啸天', 4, 1, 1, '性如烈火，冲锋必在最前。'),
  (2000010, '孟云亭', 4, 2, 2, '善筑营垒，敌军无隙可乘。'),
  (2000011, '石敬山', 4, 1, 2, '山石般沉稳的老将。'),
  (2000012, '宋清河', 4, 2, 1, '箭术冠绝三郡。'),
  (2000013, '陈牧之', 4, 2, 3, '隐居多年的谋士，非七封书信不肯出山。'),
  (2000014, '唐明远', 4, 3, 2, '目光长远，善于设伏。'),
  (2000015, '方子游', 3, 2, 1, '游学四方的少年，箭术精湛。'),
  (2000016, '彭大勇', 3, 1, 2, '力能扛鼎，忠厚老实。'),
  (2000017, '贺连城', 3, 1, 2, '守城名家之后。'),
  (2000018, '薛半山', 3, 3, 1, '山中猎户，马术惊人。'),
  (2000019, '于伯安', 3, 1, 3, '安民有方，士卒归心。'),
  (2000020, '袁守拙', 3, 2, 2, '大巧若拙，后发制人。'),
  (2000021, '潘仲达', 3, 3, 3, '熟读兵书，尚缺历练。'),
  (2000022, '武长庚', 3, 1, 1, '每战必先登。'),
  (2000023, '高远志', 3, 3, 1, '志在千里的青年骑将。'),
  (2000024, '田季平', 3, 1, 3, '屯田好手，军中从不缺粮。'),
  (2000025, '姚文璧', 3, 2, 3, '能文能武的书生。'),
  (2000026, '夏侯川', 3, 3, 2, '名门旁支，自立门户。'),
  (2000027, '韩铁山', 2, 1, 2, '铁匠之子，臂力过人。'),
  (2000028, '周大川', 2, 1, 3, '纤夫出身，一呼百应。'),
  (2000029, '吴小石', 2, 2, 1, '弹弓打鸟练出来的准头。'),
  (2000030, '郑三郎', 2, 3, 1, '家中行三，最爱骑马。'),
  (2000031, '马奔', 2, 3, 3, '人如其名，跑得飞快。'),
  (2000032, '何顺', 2, 2, 2, '凡事求稳的弓手。'),
  (2000033, '吕安', 2, 1, 2, '只愿四方平安。'),
  (2000034, '丁九', 2, 2, 1, '第九次投军终于被收下。'),
  (2000035, '许庄', 2, 1, 3, '庄稼汉，能吃苦。'),
  (2000036, '胡铮', 2, 3, 1, '性子急，枪也急。'),
  (2000037, '王二虎', 1, 1, 1, '村里的孩子王，如今想当将军。'),
  (2000038, '李阿牛', 1, 1, 2, '牵着家里的牛来投军。'),
  (2000039, '张老实', 1, 2, 2, '老实人，射箭也老实。'),
  (2000040, '刘小六', 1, 3, 1, '驿站马夫，认得每一匹马。'),
  (2000041, '钱贵', 1, 2, 3, '账房先生，算得清粮草。'),
  (2000042, '赵五', 1, 1, 3, '当过五年民夫。'),
  (2000043, '孙七', 1, 3, 2, '跛了一只脚，骑在马上却看不出来。'),
  (2000044, '冯大锤', 1, 1, 1, '锤子比他还高。'),
  (2000101, '聂惊鸿', 4, 3, 1, '聂家少年，枪法青出于蓝。'),
  (2000102, '霍听弦', 4, 2, 1, '听弦知意，箭无虚发。'),
  (2000103, '郭镇海', 4, 1, 2, '继承父志，镇守海疆。'),
  (1000101, '曹远征', 6, 3, 1, '魏国名将，铁骑踏遍北疆。'),
  (1000102, '荀知白', 5, 2, 3, '魏国谋主，算无遗策。'),
  (1000103, '典重山', 5, 1, 2, '魏王帐前护卫，寸步不离。'),
  (1000201, '诸葛砚', 6, 2, 3, '蜀国军师，羽扇轻摇决胜千里。'),
  (1000202, '关山越', 5, 1, 1, '蜀国大将，青龙旗所至望风而降。'),
  (1000203, '姜望川', 5, 3, 2, '蜀国后起之秀，文武双全。'),
  (1000301, '公孙瑜', 6, 2, 1, '吴国都督，火攻之计天下闻名。'),
  (1000302, '甘锦帆', 5, 3, 1, '吴国水师统领，锦帆过处百鸟惊飞。'),
  (1000303, '鲁怀亭', 5, 1, 3, '吴国重臣，胸怀天下。');

-- Growth is the sum that his quality allows, shared out by what he is best at; the least and the most of it lie a tenth apart.
CREATE TABLE cfg_hero AS
  WITH grown AS (SELECT *, 7 + qua AS sum, pick('0.42,0.27,0.32', skill) AS a, pick('0.27,0.42,0.32', skill) AS d FROM people)
  SELECT id AS h_id, name AS h_name, CAST(id AS TEXT) AS "index", qua AS h_qua, 1 AS h_lv, troop AS h_military,
    nice(40 + 30 * qua * a * 3) AS h_atk, nice(40 + 30 * qua * d * 3) AS h_def, 200 + 100 * qua + CASE skill WHEN 3 THEN 60 * qua ELSE 0 END AS h_blood_max,
    nice(sum * 9500 * a) AS h_atk_min_inc, nice(sum * 10500 * a) AS h_atk_max_inc, nice(sum * 9500 * d) AS h_def_min_inc, nice(sum * 10500 * d) AS h_def_max_inc,
    sum AS h_total_inc, qua * 1500 AS h_extra_inc, 1 + id % 3 AS h_fit_ftype, 0 AS need_mid, desc,
    CASE WHEN id < 2000000 THEN '国家名将' WHEN qua = 6 THEN '密访' WHEN qua = 5 THEN '密访、活动' WHEN qua = 4 THEN '寻访' ELSE '寻访、战役' END AS tips
  FROM grown;
-- The campaign's missions offer these.
UPDATE cfg_hero SET need_mid = CASE h_id WHEN 2000037 THEN 3 WHEN 2000027 THEN 12 WHEN 2000016 THEN 24 WHEN 2000023 THEN 36 WHEN 2000009 THEN 60 WHEN 2000001 THEN 84
  ELSE 0 END;
CREATE TABLE cfg_hero_desc AS SELECT id AS hid, desc FROM people;
INSERT INTO art VALUES ('hero', 'guotu', '将', '#55626b');   -- of nobody in particular
INSERT INTO art SELECT 'hero', id, CASE WHEN id BETWEEN 2000101 AND 2000199 THEN substr(name, -1) ELSE substr(name, 1, 1) END, ink.colour FROM people
  JOIN ink ON kind = pick('time,jade,war', troop);

CREATE TABLE cfg_lv_hero AS SELECT q.lv AS qua, l.lv AS hero_level, nice(60 * l.lv * l.lv * (1 + 0.2 * q.lv) + 100) AS hero_exp FROM levels q, levels l
  WHERE q.lv <= 6;
-- Breaking through: general's orders for one attempt, the value that surely succeeds, and from which share of it the chance is said to be better.
CREATE TABLE cfg_hero_qua AS SELECT lv AS qua, lv + 1 AS next_qua, pick('2,5,10,20,40', lv) + 0 AS next_need_flag, pick('20,60,150,400,1000', lv) + 0 AS max_flag,
  0 AS zero_step, 60 AS one_step FROM levels WHERE lv <= 5;
CREATE TABLE cfg_hero_mighty AS SELECT 300 AS h_atk, 300 AS h_def, 1200 AS h_blood;
CREATE TABLE cfg_state_hero_open AS SELECT id AS hid, CASE qua WHEN 6 THEN 8 ELSE 4 END AS lv FROM people WHERE id < 2000000;
CREATE TABLE cfg_season_state_hero AS SELECT l.lv, (id / 100) % 10 AS state, id AS h_id, '74|' || l.lv AS surrend FROM people, levels l
  WHERE id < 2000000 AND l.lv <= 10 AND id % 100 = 1 + l.lv % 3;

-- The boards of the two ways to seek heroes: sixteen prizes around nine heroes.
CREATE TEMP TABLE prize(cell INTEGER, item INTEGER, count INTEGER);
INSERT INTO prize VALUES
  (1, 14007, 3), (2, 11017, 1), (3, 6004, 5), (4, 12011, 2), (5, 14002, 1), (6, 6005, 2), (7, 14008, 1), (8, 11020, 2),
  (9, 13001, 5), (10, 12021, 2), (11, 6006, 2), (12, 11017, 3), (13, 14001, 2), (14, 12031, 2), (15, 16003, 1), (16, 4001, 2);
CREATE TABLE cfg_hero_chest AS SELECT kind.column1 AS id,
  (SELECT group_concat(cell || '|' || item || '|' || count || '|' || qua, ';') FROM (SELECT * FROM prize JOIN cfg_item ON itemid = item ORDER BY cell)) AS show_item,
  (SELECT group_concat((16 + place) || '|' || id, ';') FROM (SELECT id, row_number() OVER (ORDER BY qua DESC, id) AS place FROM people
    WHERE id > 2000000 AND qua <= kind.column2) WHERE place <= 9) AS show_hero,
  kind.column3 AS fix_base, kind.column4 AS fix_inc FROM (VALUES (214, 4, 10, 10), (213, 6, 20, 20)) kind;

-- New robes, and what they add. An ability set may be shared by heroes, ladies and children.
CREATE TABLE cfg_hero_common_ability(add_id INTEGER, add_type INTEGER, add_value INTEGER);
CREATE TABLE cfg_hero_skin(skid INTEGER, hid INTEGER, "index" TEXT, name TEXT, qua INTEGER, desc TEXT);
INSERT INTO cfg_hero_skin(skid, hid, name, desc) VALUES
  (1, 2000305, '无双·赤焰', '火光中的身影，敌军多年后仍会梦见。'), (2, 2000304, '长风·踏雪', '雪地无痕，唯有弦声。'), (3, 2000306, '承影·墨衣', '夜色是他的铠甲。'), (4, 2000001, '破云·金鳞', '金鳞岂是池中物。'),
  (5, 2000201, '照夜·银月', '月色与枪尖同辉。'), (6, 2000208, '听雪·红梅', '雪中一点红。'), (7, 2000305, '无双·凯旋', '凯旋之日，满城飞花。'), (8, 1000201, '砚·鹤氅', '羽扇纶巾，谈笑自若。');
UPDATE cfg_hero_skin SET "index" = 'skin_' || skid, qua = 5;
INSERT INTO art SELECT 'hero', "index", substr(name, -1), '#c9682a' FROM cfg_hero_skin;
CREATE TABLE cfg_hero_skin_ability AS SELECT skid, 9000 + skid AS add_id FROM cfg_hero_skin;
INSERT INTO cfg_hero_common_ability SELECT add_id, column1, column2 FROM cfg_hero_skin_ability, (VALUES (10, 120), (20, 80), (100, 2000));
