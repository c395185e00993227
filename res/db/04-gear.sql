-- Equipment: six kinds to wear in six qualities. Weapons and horses serve the attack, armour and helmets the defence, seals and tallies both.
CREATE TEMP TABLE gear AS SELECT t.lv AS type, q.lv AS qua, pick(CASE t.lv
  WHEN 1 THEN '柴刀,铁剑,斩马刀,寒星枪,破军戟,裂天' WHEN 2 THEN '驽马,黄骠马,青骢马,乌云骓,追风赤兔,踏雪' WHEN 3 THEN '布衣,皮甲,鱼鳞甲,明光铠,玄武铠,龙骧'
  WHEN 4 THEN '头巾,皮盔,铁盔,虎头盔,凤翅盔,天策冠' WHEN 5 THEN '木印,石印,铜印,银印,金印,虎贲印' ELSE '竹符,木符,铜符,银虎符,金虎符,麒麟符' END, q.lv) AS name FROM levels t, levels q
    WHERE t.lv <= 6 AND q.lv <= 6;
CREATE TABLE cfg_equip AS SELECT type * 100 + qua AS e_id, name AS e_name, qua AS e_qua, type AS e_type,
  pick('武将手中的兵刃,武将的坐骑,护身的铠甲,护首的头盔,统兵的将印,调兵的兵符', type) || '。' AS e_disc, pick('武将手中的兵刃,武将的坐骑,护身的铠甲,护首的头盔,统兵的将印,调兵的兵符', type) || '。' AS desc,
  (type >= 5) * qua * 6 AS e_a, (type IN (2, 5)) * qua * 5 AS e_b, (type IN (1, 2, 6)) * nice(30 * qua * qua) AS e_atk,
    (type IN (3, 4, 5)) * nice(28 * qua * qua) AS e_def,
  (type IN (3, 6)) * nice(60 * qua * qua) AS e_blood, (6000 + qua) || '|' || qua AS sell_item, '14007|1' AS sell_wash, CASE WHEN qua >= 4 THEN (6000 + qua) || '|1'
    ELSE '' END AS model_back FROM gear;
INSERT INTO art SELECT 'equip', type * 100 + qua, substr(name, -1), colour FROM gear JOIN ink ON kind = pick('war,time,iron,iron,gold,jade', type);
CREATE TABLE cfg_equip_model AS SELECT type * 100 + qua AS model_id,
  '4|' || nice(500 * qua * qua * qua) || ',' || (6000 + (type + qua) % 3 + CASE WHEN qua >= 5 THEN 7 WHEN qua >= 3 THEN 4 ELSE 1 END) || '|'
    || (2 + qua) AS item_need,
  type * 100 + qua AS e_id, qua AS e_qua, 0 AS need_mid FROM gear;
CREATE TABLE cfg_lv_equip AS SELECT qua, type, nice(120 * qua * qua * qua) AS ts, pick('1,5,20,40,70,100', qua) + 0 AS comb_user_lv,
  pick('1,1,10,30,60,90', qua) + 0 AS lock_user_lv,
  pick('1,2,6,12,20,28', qua) + 0 AS blv FROM gear ORDER BY qua, type;
-- Recasting, five times for each piece of quality 4 and more.
CREATE TABLE cfg_equip_recast AS SELECT type * 100 + qua AS equip_id, lv, 166 + lv * 2 AS need_user_lv, lv * 14400 AS time,
  '6011|' || (lv * 3) || ',4|' || (lv * 200000) AS need_items,
  type AS value_type FROM gear, levels WHERE qua >= 4 AND lv <= 5;
CREATE TABLE cfg_equip_recast_value AS SELECT t.lv AS value_type, l.lv AS ability_lv, 100 * l.lv AS value, 100 AS value_add,
  pick('10,10,20,20,30,40', t.lv) + 0 AS ability_type
  FROM levels t, levels l WHERE t.lv <= 6 AND l.lv <= 5;

-- Wash skills of equipment and of treasures: nine kinds, each raises one value.
CREATE TABLE cfg_wash AS SELECT t.lv AS w_type, l.lv AS w_level, pick('攻击,防御,兵力,强攻,强防,武力,统御,攻城,守城', t.lv) AS w_name, (t.lv = 1) * 20 * l.lv AS w_atk,
  (t.lv = 2) * 20 * l.lv AS w_def,
  (t.lv = 3) * 80 * l.lv AS w_blood, (t.lv = 4) * 12 * l.lv AS w_storm, (t.lv = 5) * 12 * l.lv AS w_guard, (t.lv = 6) * 6 * l.lv AS w_strong,
    (t.lv = 7) * 6 * l.lv AS w_control,
  (t.lv = 8) * 30 * l.lv AS w_atk_castle_atk, (t.lv = 9) * 30 * l.lv AS w_atk_castle_def FROM levels t, levels l WHERE t.lv <= 9 AND l.lv <= 10;
CREATE TABLE cfg_talisman_wash AS SELECT * FROM cfg_wash;
INSERT INTO art SELECT 'wash', printf('%02d', lv), pick('攻,防,兵,强,坚,武,统,城,守', lv), colour FROM levels
  JOIN ink ON kind = pick('war,iron,food,gold,jade,war,book,time,star', lv) WHERE lv <= 9;

-- The six weapons of the state: forged once, then raised star by star.
CREATE TABLE cfg_weapon AS SELECT lv AS w_type, pick('赤霄剑,方天戟,落日弓,镇国鼎,惊雷鼓,山河舆', lv) AS w_name, pick('30,45,60,75,90,110', lv) + 0 AS open_lv,
  '6006|' || (lv * 5) || ',4|' || (lv * 50000) AS item_need, (2018 + lv) || '|10' AS piece_need, lv * 7200 AS make_ts, (lv <= 3) * 120 * lv AS w_atk,
    (lv <= 3) * 12 * lv AS w_atk_inc,
  (lv IN (4, 6)) * 60 * lv AS w_def, (lv IN (4, 6)) * 6 * lv AS w_def_inc, (lv >= 4) * 100 * lv AS w_blood, (lv >= 4) * 10 * lv AS w_blood_inc FROM levels
    WHERE lv <= 6;
CREATE TABLE cfg_weapon_upgrade AS SELECT w_type, lv AS w_star, '6006|' || (lv * 2) || ',6009|' || lv AS item_step, lv * 3600 AS ts, 5 + lv AS step,
  w_atk * lv / 4 AS w_atk, w_def * lv / 4 AS w_def,
  w_blood * lv / 4 AS w_blood FROM cfg_weapon, levels WHERE lv <= 6;
CREATE TABLE cfg_weapon_need AS SELECT w_type, lv AS w_lv, min(6, (lv - 1) / 25) AS star_need FROM cfg_weapon, levels;

-- Treasures of the season: one main ability, one that wakes in its season, refined with spirit water.
CREATE TABLE cfg_season_talisman AS SELECT lv AS tid, pick('青铜酒樽,玉如意,龙纹璧,玄铁扇,夜明珠,七星灯,山海图,凤凰琴,昆仑镜,九霄环佩,定风珠,河洛书', lv) AS name, lv AS icon, 3 + (lv - 1) / 4 AS qua,
  pick('古朴,珍稀,传世', 1 + (lv - 1) / 4) AS talisman_desc, '第' || (1 + lv % 4) || '赛季' AS preview_desc, '6012|' || (1 + lv / 4) AS refine_stuff,
    '6012|' || (3 + lv / 4) || ',10|50' AS secret_refine_stuff
  FROM levels WHERE lv <= 12;
INSERT INTO art SELECT 'SeasonTreasure', icon, substr(name, -1), colour FROM cfg_season_talisman JOIN ink ON kind = pick('book,gold,war', qua - 2);
CREATE TABLE cfg_season_talisman_ability AS SELECT lv AS ability_id, pick('10,20,30,50,60', 1 + (lv - 1) % 5) + 0 AS ability_type,
  pick('攻击,防御,兵力,强攻,强防', 1 + (lv - 1) % 5) || '+' || (50 + lv * 10) AS desc, CASE WHEN lv > 12 THEN pick('攻击,防御,兵力,强攻,强防', 1 + (lv - 1) % 5) || '+'
    || (150 + lv * 10) ELSE '' END AS season_desc,
  CASE WHEN lv > 12 THEN 1 + lv % 4 ELSE 0 END AS season_require, CASE WHEN lv > 12 THEN lv % 4 ELSE 0 END AS soldier FROM levels WHERE lv <= 24;
CREATE TABLE cfg_season_talisman_ability_original AS SELECT tid, lv AS pos, CASE lv WHEN 3 THEN 12 + tid ELSE 1 + (tid + lv) % 12 END AS ability_id
  FROM cfg_season_talisman, levels WHERE lv <= 3;
