-- Military books: a main ability, and extra ones that may ask for a troop or a lady. Quality 6 is worn in the second place.
CREATE TABLE cfg_military_books AS SELECT q.lv * 100 + b.lv AS mb_id, pick('竹简兵略,尉缭残篇,司马旧注,六韬新解,孙子心得,太公阴符', q.lv) || '·' || pick('攻,守,阵,奇', b.lv) AS name,
  q.lv AS quality, 'book/' || (q.lv * 100 + b.lv) || '.png' AS pic,
  '研读此书的武将，' || pick('攻势更锐,守势更坚,兵力更盛,奇谋迭出', b.lv) || '。' AS desc, 5 + q.lv * 2 AS upgrade_upper_bound, 1 AS extra_original_lower_bound,
    1 + q.lv / 2 AS extra_original_upper_bound, min(6, q.lv) AS extra_upper_bound
  FROM levels q, levels b WHERE q.lv <= 6 AND b.lv <= 4;
INSERT INTO art SELECT 'book', mb_id, substr(name, -1), colour FROM cfg_military_books JOIN ink ON kind = pick('time,book,jade,gold,war,silk', quality);
CREATE TEMP TABLE lore(id INTEGER, name TEXT, gain TEXT, type INTEGER, soldier INTEGER, need INTEGER, lady INTEGER, value INTEGER);
INSERT INTO lore VALUES
  (1, '攻击', '提升攻击', 10, 0, 0, 0, 60),
  (2, '防御', '提升防御', 20, 0, 0, 0, 60),
  (3, '兵力', '提升单排兵力', 30, 0, 0, 0, 150),
  (4, '强攻', '提升强攻', 50, 0, 0, 0, 40),
  (211, '步战', '步兵受到的伤害降低', 161, 1, 0, 0, 200),
  (212, '射艺', '弓兵造成的伤害提升', 172, 2, 0, 0, 200),
  (213, '骑术', '骑兵造成的伤害提升', 173, 3, 0, 0, 200),
  (214, '攻城', '攻打城池时攻击提升', 200, 0, 0, 0, 300),
  (301, '征粮', '采集速度提升50%', 0, 0, 0, 0, 5000),
  (302, '屯田', '采集速度提升100%', 0, 0, 301, 0, 10000),
  (303, '涅槃', '皇城战中首次救治无需元宝', 0, 0, 0, 0, 1),
  (341, '同心', '佳人相伴时攻击提升', 10, 0, 0, 3, 120),
  (351, '连理', '佳人相伴时防御提升', 20, 0, 0, 4, 120);
CREATE TABLE cfg_military_books_ability AS SELECT id AS mb_ability_id, lv AS mb_ability_quality, name, '【' || name || '】' || gain AS desc,
  gain || '，品质越高效果越强。' AS tips, id AS mb_icon, id AS show_order, 0 AS hid, soldier,
  need AS mb_ability_id_need, lady AS female_hero, lady > 0 AS skilltype FROM lore, levels WHERE lv <= 6;
CREATE TABLE cfg_military_books_ability_value AS SELECT id AS mb_ability_id, lv AS mb_ability_quality, type AS mb_ability_value_type, value * lv AS value
  FROM lore, levels WHERE lv <= 6;
CREATE TABLE cfg_military_books_ability_original AS SELECT mb_id, id AS mb_ability_id, CASE WHEN id = mb_id % 10 THEN 1 ELSE 2 END AS mb_ability_type
  FROM cfg_military_books, lore
  WHERE id = mb_id % 10 OR id > 200 AND (id + mb_id) % 2 = 0 OR id = 301;
CREATE TABLE cfg_military_books_upgrade AS SELECT lv AS mb_upgrade_lv, nice(5 * lv * lv + 5) AS need, lv % 5 = 0 AS ability_upgrade, lv * 500 AS value_add_rate,
  4 * lv * lv AS recast_mod FROM levels WHERE lv <= 17;

-- Stars of heroes: jewels of nine signs in six qualities. The first sign is only melted down; the others bear a suit from quality 3 on.
CREATE TABLE cfg_hero_star_jewel AS SELECT t.lv * 100 + q.lv AS hsid, t.lv AS hstype, q.lv AS quality,
  pick('微光,流萤,长明,耀世,焚天,紫微', q.lv) || pick('卦,雷,风,火,泽,天,地,山,水', t.lv) AS name FROM levels t, levels q WHERE t.lv <= 9 AND q.lv <= 6;
INSERT INTO art SELECT 'herostar', hsid, substr(name, -1), colour FROM cfg_hero_star_jewel JOIN ink ON kind = pick('time,book,jade,gold,war,silk', quality);
CREATE TABLE cfg_hero_star_groove AS SELECT lv AS pos, CASE lv WHEN 1 THEN 0 ELSE lv * 15 END AS lv_require, CASE lv WHEN 1 THEN '初始开启' ELSE '主公达到' || (lv * 15)
  || '级开启' END AS desc FROM levels WHERE lv <= 6;
CREATE TABLE cfg_hero_star_lv AS SELECT q.lv AS quality, l.lv, nice(20 * q.lv * l.lv * l.lv) AS upgrade_exp FROM levels q, levels l WHERE q.lv <= 6 AND l.lv <= 15;
CREATE TEMP TABLE virtue AS SELECT lv AS id, pick('攻击,防御,兵力,强攻,强防,暴击,闪避,破防', lv) AS name, pick('攻,防,兵,锐,坚,暴,闪,破', lv) AS short, lv > 5 AS percent FROM levels
  WHERE lv <= 8;
CREATE TABLE cfg_hero_star_prop_ability AS SELECT id AS prop_id, lv, name, short AS shortname, percent, lv * 20 AS value_lower_bound, lv * 35 AS value_upper_bound
  FROM virtue, levels WHERE lv <= 15;
CREATE TABLE cfg_hero_star_prop_init AS SELECT hsid, id AS prop_id, CASE WHEN id <= 3 THEN 0 WHEN id <= 5 THEN 1 ELSE 3 END AS show, name
  FROM (SELECT hsid, hstype FROM cfg_hero_star_jewel), virtue WHERE hstype > 1 AND (id + hstype) % 2 = 0;
CREATE TABLE cfg_hero_star_stargaze AS SELECT lv AS pos, pick('10,20,40,80,160', lv) + 0 AS consume, pick('凡星,亮星,明星,帝星,紫微', lv) AS name, 'star_' || lv AS iconname
  FROM levels WHERE lv <= 5;
INSERT INTO art SELECT 'hero', iconname, substr(name, 1, 1), '#2f4a78' FROM cfg_hero_star_stargaze;
CREATE TABLE cfg_hero_star_suit AS SELECT t.lv * 10 + v.column1 AS suitid, n.column1 AS num, pick('八卦,惊雷,御风,燎原,润泽,凌天,厚土,镇岳,沧海', t.lv)
  || pick('攻,守', v.column1 + 1) AS name, 1 + (t.lv + v.column1 + n.column1) % 8 AS prop_id
  FROM levels t, (VALUES (0), (1)) v, (VALUES (2), (4)) n WHERE t.lv <= 9;
INSERT INTO cfg_hero_star_suit SELECT 1000 + (lv - 1) * 10 + column1, 2, '命星' || lv || pick('攻,守', column1 + 1), 1 + (lv + column1) % 8
  FROM levels, (VALUES (0), (1)) WHERE lv <= 33;
-- The jewels that a season's fair offers, by troop.
CREATE TABLE cfg_act197 AS SELECT t.lv AS id, 1 AS suit_type, s.lv AS soldier, pick('焚天雷,焚天风,焚天火', t.lv) || '·' || pick('步,弓,骑', s.lv) AS desc,
  (t.lv + 1) * 100 + 5 AS suit FROM levels t, levels s WHERE t.lv <= 3 AND s.lv <= 3;
CREATE TABLE cfg_act197_star AS SELECT suit AS hsid, suit_type, soldier, id + 1 AS hstype, 5 AS quality, suit AS icon, ((id + 1) * 10) || '|2' AS suit
  FROM cfg_act197;
