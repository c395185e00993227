-- The city. A level costs about a quarter more than the one before; the palace leads, the others follow it.
CREATE TEMP TABLE building(type INTEGER, wood REAL, coin REAL, seconds REAL, most INTEGER, lead INTEGER, from_lv INTEGER, gain TEXT);
INSERT INTO building VALUES
  (1, 0.5, 0.2, 20, 44, 0, 1, '银币产量提升'),
  (2, 0.2, 0.5, 20, 44, 0, 1, '木材产量提升'),
  (3, 0.4, 0.3, 20, 44, 0, 1, '粮食产量提升'),
  (4, 0.5, 0.5, 25, 44, 0, 1, '铁矿产量提升'),
  (10, 2.0, 2.0, 60, 40, 0, 1, '其他建筑可升至{1}级'),
  (11, 1.2, 1.5, 45, 40, 1, 3, '可研究更高深的科技'),
  (12, 1.0, 1.2, 40, 40, 1, 4, '可打造更精良的装备'),
  (13, 1.5, 0.8, 35, 40, 1, 2, '库中可存更多资源'),
  (14, 1.8, 1.0, 50, 40, 1, 3, '可派更多武将驻守'),
  (15, 0.8, 1.4, 40, 20, 1, 8, '可遇见更多佳人'),
  (16, 0.8, 1.6, 40, 20, 1, 5, '可寻访更出众的良将'),
  (17, 0.6, 1.0, 30, 10, 1, 2, '货架上添置新货'),
  (18, 1.0, 1.4, 40, 20, 1, 7, '可洗炼更高品质的装备'),
  (19, 1.6, 1.8, 60, 10, 1, 9, '内阁开设新的官署'),
  (20, 1.2, 2.0, 60, 20, 1, 12, '每日可收取更多星尘'),
  (21, 1.0, 0.8, 30, 40, 1, 1, '募兵更快，营房更大'),
  (22, 1.0, 0.8, 30, 40, 1, 3, '募兵更快，营房更大'),
  (23, 1.1, 0.9, 30, 40, 1, 5, '募兵更快，营房更大'),
  (26, 0.5, 2.0, 40, 10, 1, 6, '每日生出更多财宝'),
  (27, 0.9, 0.7, 30, 40, 1, 6, '募兵更快，营房更大'),
  (28, 1.4, 1.2, 45, 4, 1, 10, '可制造更高一级的材料'),
  (29, 0, 0, 1, 1, 0, 1, '');
-- Level 0 holds the time of pulling down. Fields are improved after 34: 101, 102, ...
CREATE TABLE cfg_lv_building AS SELECT type AS building_type, CASE WHEN type <= 4 AND lv > 34 THEN lv + 66 ELSE lv END AS building_level, CASE WHEN lead THEN min(40, max(lv, from_lv)) ELSE 0 END AS need_main_lv,
  CASE WHEN type = 10 AND lv > 2 THEN '官府需主公达到' || (lv * 4) || '级' ELSE '' END AS need_blv_desc, CASE type WHEN 10 THEN lv * 4 ELSE 1 END AS need_user_lv,
  nice(coin * 100 * pow(1.32, lv)) AS need_coin, nice(wood * 100 * pow(1.32, lv)) AS need_wood, nice(seconds * pow(1.28, lv - 1)) AS need_time,
    replace(gain, '{1}', lv) AS desc
  FROM building JOIN (SELECT lv FROM levels UNION ALL SELECT 0) ON lv <= most;
CREATE TABLE cfg_building_unlock AS SELECT type AS building_type, type AS building_pos, 0 AS mission_id, 0 AS unlock_type, '' AS unlock_condition, '' AS unlock_ui,
  from_lv AS main_lv FROM building WHERE type > 4;
-- Fields: four are free, four come with the campaign, eight with plans; of the dwellings and wood yards, the last two with a story.
INSERT INTO cfg_building_unlock SELECT type, type * 100 + lv, CASE WHEN lv BETWEEN 5 AND 8 THEN (lv - 5) * 12 + type * 3 ELSE 0 END, way,
  CASE way WHEN 0 THEN '' WHEN 1 THEN (type * 10000 + lv - 8) || '|10' ELSE 'field_' || type || '_' || lv END,
  CASE way WHEN 0 THEN '' WHEN 1 THEN 'city/unlock-plan.png' WHEN 2 THEN 'city/unlock-battle.png' ELSE 'city/unlock-rescue.png' END, 1
  FROM (SELECT type, lv, CASE WHEN lv <= 8 THEN 0 WHEN lv >= 15 AND type <= 2 THEN type + 1 ELSE 1 END AS way FROM building, levels WHERE type <= 4 AND lv <= 16);
CREATE TABLE cfg_lv_res AS SELECT type AS building_type, CASE WHEN lv > 34 THEN lv + 66 ELSE lv END AS building_level, nice(100 * pow(1.2, lv)) AS output_hour, nice(1200 * pow(1.2, lv)) AS output_max
  FROM building, levels WHERE type <= 4 AND lv <= most;
CREATE TABLE cfg_lv_store AS SELECT lv AS store_lv, nice(5000 * pow(1.3, lv)) AS store_coin, nice(5000 * pow(1.3, lv)) AS store_wood,
  nice(5000 * pow(1.3, lv)) AS store_food, nice(3000 * pow(1.3, lv)) AS store_metal
  FROM (SELECT lv FROM levels UNION ALL SELECT 0) WHERE lv <= 40;
CREATE TABLE cfg_lv_barr AS SELECT lv AS barr_lv, 10 + lv * 4 AS barr_speed, nice(400 * pow(1.2, lv)) AS barr_max FROM levels WHERE lv <= 40;
CREATE TABLE cfg_lv_gold_barr AS SELECT lv AS g_lv, lv * 50 AS need_gold, lv * 1000 AS g_add_max FROM levels WHERE lv <= 20;
CREATE TABLE cfg_lv_barr_upgrade AS SELECT lv, lv * 1800 AS add_ts, lv * 8 AS ulv, '1|' || nice(5000 * pow(1.5, lv)) AS need_item, 20 + lv * 15 AS tip_ulv FROM levels
  WHERE lv <= 10;
CREATE TABLE cfg_lv_wall AS SELECT lv AS wall_lv, 1 + lv / 8 AS hero_count, lv / 5 AS help_hero_count, nice(1000 * pow(1.18, lv)) AS wall_hp FROM levels
  WHERE lv <= 40;
CREATE TABLE cfg_soldier AS SELECT c.column1 + lv AS soldier_type, pick('步兵,弓兵,骑兵', lv) AS desc, 1 AS tech_lv, 1 + lv AS cost_food FROM levels, (VALUES (0), (20)) c
  WHERE lv <= 3;
CREATE TABLE cfg_lv_ill_capacity AS SELECT lv, lv * 500 AS capacity FROM levels WHERE lv <= 20;
CREATE TABLE cfg_produce AS SELECT lv AS id, pick('绿色,金色,红色,紫色', lv) AS name, '1|' || nice(2000 * pow(4, lv)) || ',3|' || nice(3000 * pow(4, lv)) AS product_need,
  lv + 2 AS graph_qua, lv * 3600 AS ts FROM levels WHERE lv <= 4;

-- Technologies. Each has ten levels; a level is researched in steps. group: the row that they share in the tree.
CREATE TEMP TABLE science(class INTEGER, ttype INTEGER, name TEXT, word TEXT, blv INTEGER, most INTEGER, base INTEGER, step INTEGER, gain TEXT);
INSERT INTO science VALUES
  (1, 51, '点将台', '将', 1, 6, 2, 1, '可同时出战{1}名武将'),
  (2, 10, '鲁班术', '班', 2, 10, 300, 300, '建造时间减少{1}%'),
  (3, 1100, '步兵操典', '步', 2, 10, 500, 500, '步兵招募速度提升{1}%'),
  (4, 1300, '弓兵操典', '弓', 3, 10, 500, 500, '弓兵招募速度提升{1}%'),
  (5, 2200, '骑兵操典', '骑', 5, 10, 500, 500, '骑兵招募速度提升{1}%'),
  (6, 31, '仓廪学', '仓', 4, 10, 500, 500, '仓库容量提升{1}%'),
  (7, 40, '行军术', '行', 6, 10, 300, 300, '行军耗时减少{1}%'),
  (8, 4002, '采掘术', '采', 7, 10, 500, 500, '采集速度提升{1}%'),
  (9, 4001, '营造法式', '造', 10, 10, 300, 300, '工坊制造速度提升{1}%'),
  (10, 900, '斥候术', '探', 5, 5, 1, 1, '可侦得更详尽的敌情'),
  (11, 1000, '初级锻造', '锻', 4, 5, 30, 30, '打造白色装备的时间减少{1}秒'),
  (12, 2000, '中级锻造', '锻', 6, 5, 120, 120, '打造蓝色装备的时间减少{1}秒'),
  (13, 2100, '高级锻造', '锻', 10, 5, 600, 600, '打造绿色装备的时间减少{1}秒'),
  (14, 1900, '名匠锻造', '锻', 16, 5, 1200, 1200, '打造金色装备的时间减少{1}秒'),
  (15, 1700, '宗师锻造', '锻', 24, 5, 2400, 2400, '打造红色装备的时间减少{1}秒'),
  (16, 1, '步兵阵法', '阵', 8, 10, 1, 1, '步兵可多列{1}排'),
  (17, 2, '弓兵阵法', '阵', 9, 10, 1, 1, '弓兵可多列{1}排'),
  (18, 3, '骑兵阵法', '阵', 10, 10, 1, 1, '骑兵可多列{1}排'),
  (19, 4, '统帅之道', '帅', 12, 10, 100, 100, '武将兵力增加{1}'),
  (20, 5, '攻心为上', '攻', 14, 10, 200, 200, '武将攻击提升{1}%'),
  (21, 6, '固若金汤', '守', 14, 10, 200, 200, '武将防御提升{1}%'),
  (22, 4009, '官制革新', '官', 15, 5, 500, 500, '晋升官职的花费减少{1}%'),
  (23, 4010, '邦交之策', '邦', 18, 5, 500, 500, '国家建设的花费减少{1}%');
CREATE TABLE cfg_tech AS SELECT class * 100 + lv AS tid, name AS tname, lv AS tlv, ttype, base + step * (lv - 1) AS tvalue, class AS tclass,
  CASE WHEN ttype IN (4009, 4010) THEN ttype ELSE class END AS tech_series_id,
  1 AS tech_category, class AS loc, class AS pos, replace(gain, '{1}', CASE WHEN gain LIKE '%\%' ESCAPE '\' THEN (base + step * (lv - 1)) / 100
    ELSE base + step * (lv - 1) END) AS tdesc, '' AS tdesc_p,
  1 + lv / 3 AS totalstep, '1|' || nice(300 * blv * pow(1.6, lv)) || ',4|' || nice(100 * blv * pow(1.6, lv)) AS needitem,
    nice(120 * blv * pow(1.5, lv - 1)) AS needtime,
  '11|' || min(40, blv + 3 * (lv - 1)) AS blvneed, CASE WHEN lv > 1 THEN class * 100 + lv - 1 ELSE '' END AS tidneed FROM science, levels WHERE lv <= most;
INSERT INTO art SELECT DISTINCT 'tech', 10000 + t.tech_series_id, word, '#3a6ea8' FROM science s JOIN cfg_tech t ON t.tclass = s.class;

-- And one for itself: fields and the militia may change what they are for.
INSERT INTO cfg_tech VALUES (880, '因地制宜', 1, 8800, 1, 88, 88, 1, 24, 24, '田地与民兵营可改作他用', '', 1, '1|200000,4|80000', 43200, '11|20', '');
INSERT INTO art VALUES ('tech', 10088, '宜', '#3a6ea8');

-- Talents for hire: 1 forging, 2 research, 3 yield, 4 recasting. The better ones take gold.
CREATE TABLE cfg_talent AS SELECT k.lv * 100 + q.lv AS id, k.lv AS talent, q.lv AS level, 1 + q.lv / 2 AS qua,
  CASE k.lv WHEN 3 THEN '1|' || (q.lv * 300) || ',2|' || (q.lv * 300) || ',3|' || (q.lv * 300) || ',4|' || (q.lv * 300) ELSE q.lv * 600 END AS buff, 86400 AS time,
  CASE WHEN q.lv <= 5 THEN nice(2000 * pow(2, q.lv)) ELSE 0 END AS need_coin, CASE WHEN q.lv > 5 THEN q.lv * 20 ELSE 0 END AS need_gold FROM levels k, levels q
    WHERE k.lv <= 4 AND q.lv <= 9;
INSERT INTO art SELECT DISTINCT 'hero5', pick('t,x,g,t', talent) || printf('_%02d', qua), pick('匠,研,政,匠', talent), pick('#7a5a2a,#3a6ea8,#3a6b45,#7a5a2a', talent)
  FROM cfg_talent;
CREATE TABLE cfg_talent_building AS SELECT k.lv AS talent_type, pick('10,11,10,10', k.lv) + 0 AS building_type,
  pick('4,6,8,4', k.lv) + (l.lv - 1) * 8 AS building_level, l.lv * 15 AS user_lv,
  k.lv * 100 + l.lv AS coin_employ, k.lv * 100 + 5 + l.lv AS gold_employ FROM levels k, levels l WHERE k.lv <= 4 AND l.lv <= 4;
