-- The campaign: twelve chapters of twelve missions, each against three generals of the place.
CREATE TABLE cfg_mission_chapter AS SELECT lv AS chid, pick('黄风岭,白水渡,青石关,落雁坡,赤松林,飞云栈,虎啸谷,断龙崖,铁索江,大漠营,雪岭城,天子山', lv) AS chname FROM levels WHERE lv <= 12;
CREATE TABLE cfg_mission AS SELECT (chid - 1) * 12 + lv AS mid, chid AS chapter, chname || '·' || pick('山口,林间,渡口,烽台,粮道,栈桥,营门,前军,中军,险关,城下,主帅', lv) AS mname,
  (SELECT group_concat(900000 + ((chid - 1) * 12 + levels.lv) * 10 + place.lv) FROM levels place WHERE place.lv <= 3) AS monst,
    CASE lv WHEN 12 THEN 10 ELSE 5 END AS need_tili,
  '11|' || nice(50 * chid * (lv + 8)) || ',1|' || nice(400 * chid * chid + lv * 100) || CASE lv WHEN 12 THEN ',100|' || ((1 + chid % 6) * 100 + min(5, 1 + chid / 2))
    WHEN 6 THEN ',14007|2' ELSE '' END AS m_get_first,
  '11|' || nice(20 * chid * (lv + 8)) || ',1|' || nice(100 * chid * chid + lv * 30) AS m_get_second, 0 AS need_mid FROM cfg_mission_chapter, levels WHERE lv <= 12;
CREATE TEMP TABLE foe AS SELECT mid, chapter, lv AS place, 900000 + mid * 10 + lv AS id, 1 + (mid + lv) % 3 AS troop,
  min(6, 1 + chapter / 3 + (lv = 2 AND mid % 12 = 0)) AS qua FROM cfg_mission, levels WHERE lv <= 3;
CREATE TABLE cfg_mission_monst AS SELECT id AS h_id, CASE WHEN place = 2 AND mid % 12 = 0 THEN pick('黄风寨主,白水龙王,青石守将,落雁刀客,赤松道人,飞云大盗,虎啸山君,断龙剑魔,铁索舟师,大漠狼主,雪岭女将,天子山王',
  chapter)
  ELSE pick('黄风,白水,青石,落雁,赤松,飞云,虎啸,断龙,铁索,大漠,雪岭,天子', chapter) || pick('刀手,弓手,骑手', troop) END AS h_name, 'foe_' || troop AS "index", mid + 1 AS h_lv, qua AS h_qua,
    troop AS h_military,
  nice(30 + 12 * mid) AS h_atk, nice(25 + 11 * mid) AS h_def, nice(150 + 40 * mid) AS h_blood_max FROM foe;
INSERT INTO art SELECT 'hero', 'foe_' || lv, pick('寇,匪,贼', lv), '#55626b' FROM levels WHERE lv <= 3;
-- Monsters of the map: by kind of land and level. Their seat is the wild camp, the invaders march.
CREATE TABLE cfg_monst AS SELECT column1 * 1000 + lv AS h_id, column2 || pick('刀手,弓手,骑手', 1 + lv % 3) AS h_name, 'foe_' || (1 + lv % 3) AS "index", lv * 4 AS h_lv,
  min(6, 1 + lv / 8) AS h_qua, 1 + lv % 3 AS h_military
  FROM levels, (VALUES (201, '流寇'), (211, '黄巾'), (212, '西凉'), (213, '董卓军'), (215, '叛军'), (231, '南蛮'), (1001, '守城')) WHERE lv <= 40;

-- Missions on the side: they hang on one of the main missions and open with it.
CREATE TABLE cfg_mission_weapon AS SELECT 50000 + w_type AS mwid, m.mid AS need_mid, m.chapter, w_name || '之谜' AS mname, m.monst, 10 AS need_tili,
  piece_need AS m_get_first, (2018 + w_type) || '|1' AS m_get_second
  FROM cfg_weapon JOIN cfg_mission m ON m.mid = w_type * 20;
CREATE TABLE cfg_mission_res AS SELECT 60000 + m.mid AS mrid, m.mid AS need_mid, m.chapter, '劫粮' AS mname, m.monst, 5 AS need_tili,
  '3|' || (m.chapter * 5000) AS m_get_first, '3|' || (m.chapter * 1000) AS m_get_second FROM cfg_mission m WHERE m.mid % 12 = 5;
CREATE TABLE cfg_mission_equip AS SELECT 70000 + m.mid AS meid, m.mid AS need_mid, m.chapter, '军械库' AS mname, m.monst, 5 AS need_tili,
  '6003|' || (m.chapter * 2) AS m_get_first, '6003|2' AS m_get_second FROM cfg_mission m WHERE m.mid % 12 = 10;
CREATE TABLE cfg_mission_res_piece AS SELECT k.lv * 10000 + p.lv AS mpid, k.lv AS m_type, p.lv + 8 AS pos, m.mid AS need_mid, m.chapter,
  pick('民居,木场,农田,铁矿', k.lv) || '图纸' AS mname, m.monst, 10 AS need_tili,
  (k.lv * 10000 + p.lv) || '|2' AS m_get_first, (k.lv * 10000 + p.lv) || '|1' AS m_get_second FROM levels k, levels p
    JOIN cfg_mission m ON m.mid = 40 + p.lv * 12 + k.lv WHERE k.lv <= 4 AND p.lv <= 8;

-- Advice after a defeat: what should have been reached, and which dialog mends it.
CREATE TABLE cfg_strong(id INTEGER, stronghope_ele TEXT, desc TEXT, button_name TEXT, button_param_set TEXT);
INSERT INTO cfg_strong VALUES
  (1, 'hope_soldierrowlv1', '研究|步兵阵法#255,204,0|可让步兵多列一排', '前往研究', '1|1|3'),
  (2, 'hope_captainlv1', '研究|统帅之道#255,204,0|可增加武将兵力', '前往研究', '1|4|3'),
  (3, 'hope_soldierrowlv2', '研究|骑兵阵法#255,204,0|可让骑兵多列一排', '前往研究', '1|3|6'),
  (4, 'hope_captainlv2', '研究|攻心为上#255,204,0|可提升武将攻击', '前往研究', '1|5|6'),
  (5, 'hope_herolv', '武将|%c#255,204,0|的等级偏低', '提升等级', ''),
  (6, 'hope_heroquality1', '武将|%c#255,204,0|可以突破', '前往突破', ''),
  (7, 'hope_heroquality2', '武将|%c#255,204,0|可以再次突破', '前往突破', ''),
  (8, 'hope_equip', '为武将|%c#255,204,0|换上更好的装备', '打造装备', ''),
  (9, 'hope_washequip', '洗炼武将|%c#255,204,0|的装备', '前往洗炼', ''),
  (10, 'hope_guoqilv', '提升|国器#255,204,0|的等级', '前往国器', ''),
  (11, 'hope_officelv', '晋升|官职#255,204,0|可提升全体武将', '前往晋升', ''),
  (12, 'hope_washhero', '为武将|%c#255,204,0|洗髓', '前往洗髓', '');
CREATE TABLE cfg_strong_hope AS SELECT mid, mid > 12 AS hope_soldierrowlv1, mid > 24 AS hope_captainlv1, mid > 60 AS hope_soldierrowlv2, mid > 72 AS hope_captainlv2,
  mid AS hope_herolv, 2 + (mid > 36) AS hope_heroquality1,
  3 + (mid > 72) AS hope_heroquality2, min(30, mid / 4) AS hope_equip, min(40, mid / 3) AS hope_washequip, mid / 2 AS hope_guoqilv, mid / 10 AS hope_officelv,
    mid * 30 AS hope_washhero FROM cfg_mission;
CREATE TABLE cfg_mission_fight_cfg AS SELECT mid, '1|2|3|4|5|6' AS inform_seq, mid AS a_h_lv, 1 + mid / 36 AS b_h_qua, min(6, 1 + mid / 12) AS c_e_count,
  1 + mid / 36 AS d_e_qua, mid / 4 AS e_w_lv, mid / 2 AS f_e_wlv FROM cfg_mission;
