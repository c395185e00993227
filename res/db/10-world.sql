-- The world: 25 areas of a hundred by a hundred spots, five by five; world_pos counts them from 0, column by column. Area 12 is the centre.
CREATE TEMP TABLE area AS SELECT lv - 1 AS pos, pick('敦煌,陇西,武威,汉中,益州,朔方,上郡,雍州,南郡,牂牁,云中,并州,洛阳,荆州,长沙,渔阳,冀州,豫州,江夏,桂阳,辽东,青州,徐州,扬州,会稽', lv) AS name FROM levels
  WHERE lv <= 25;
-- Each area has its seat in the middle and eight towns around it.
CREATE TABLE cfg_npc_castle_name AS SELECT pos AS world_pos, 20 + (lv - 1) / 3 * 30 AS pos_x, 20 + (lv - 1) % 3 * 30 AS pos_y, name AS area_name,
  name || CASE WHEN pos = 12 AND lv = 5 THEN '城' ELSE pick('西寨,西关,西津,南屯,城,北营,东仓,东关,东港', lv) END AS castle_name,
  CASE WHEN lv <> 5 THEN lv % 4 + 5 WHEN pos = 12 THEN 25 WHEN pos IN (6, 7, 8, 11, 13, 16, 17, 18) THEN 19 ELSE 9 END AS castle_level, '' AS castle_type_name
    FROM area, levels WHERE lv <= 9;
UPDATE cfg_npc_castle_name SET castle_type_name = CASE castle_level WHEN 25 THEN '皇城' WHEN 19 THEN '州城' WHEN 9 THEN '郡城' WHEN 8 THEN '大县' WHEN 7 THEN '县城'
  WHEN 6 THEN '镇' ELSE '寨' END;
-- In the imperial season the centre has five by five cities of its own.
CREATE TABLE cfg_npc_castle_name1 AS SELECT 12 AS world_pos, 10 + 20 * (x.lv - 1) AS pos_x, 10 + 20 * (y.lv - 1) AS pos_y, '洛阳' AS area_name,
  CASE WHEN x.lv = 3 AND y.lv = 3 THEN '皇城' ELSE pick('乾,坎,艮,震,巽', x.lv) || pick('元,亨,利,贞,和', y.lv) || '城' END AS castle_name,
    CASE WHEN x.lv = 3 AND y.lv = 3 THEN 25 ELSE 21 END AS castle_level,
  CASE WHEN x.lv = 3 AND y.lv = 3 THEN '皇城' ELSE '名城' END AS castle_type_name FROM levels x, levels y WHERE x.lv <= 5 AND y.lv <= 5;
CREATE TABLE cfg_seasons AS SELECT lv AS sid, pick('春,夏,秋,冬', lv) AS sname, pick('万物生长，粮食采集速度提升20%,烈日当空，行军速度提升10%,五谷丰登，各类资源产量提升10%,天寒地冻，行军速度降低10%', lv) AS desc,
  pick(',,秋高马肥，骑兵攻击提升5%,', lv) AS desc2 FROM levels WHERE lv <= 4;
CREATE TABLE cfg_wild_res AS SELECT 300 + t.lv AS land_type, l.lv AS land_lv, nice(2000 * pow(1.6, l.lv) / CASE t.lv WHEN 5 THEN 200 ELSE 1 END) AS max_count,
  nice(500 * pow(1.4, l.lv) / CASE t.lv WHEN 5 THEN 200 ELSE 1 END) AS speed_h,
  l.lv * 10 AS hlv_need FROM levels t, levels l WHERE t.lv <= 5 AND l.lv <= 10;
CREATE TABLE cfg_city_repair AS SELECT t.column1 AS land_type, lv AS land_lv, '2|' || (lv * 20000) || ',4|' || (lv * 10000) AS rebuild,
  '2|' || (lv * 2000) || ',4|' || (lv * 1000) AS repair FROM levels, (VALUES (1001), (1101), (1201), (1301), (5101), (5201)) t WHERE lv <= 30;
-- Curious places that the map shows and nobody can take.
CREATE TABLE cfg_fake_res AS SELECT lv AS id, pick('古井,石碑,老槐树,破庙,孤坟,茶棚', lv) AS name, 1 AS name_type,
  pick('井水清冽，照见人影。,碑文已不可辨。,树下有人说书。,庙中似有灯火。,墓前有一束新花。,客官，喝碗茶再走吧。', lv) AS desc, lv * 10 AS delay FROM levels WHERE lv <= 6;

CREATE TABLE cfg_city_skin AS SELECT lv AS city_skin, pick('青瓦古城,红枫别院,冰雪王城,金碧辉煌,水榭楼台,云中宫阙', lv) AS name, pick('2,3,4,5,4,6', lv) + 0 AS quality FROM levels
  WHERE lv <= 6;
CREATE TABLE cfg_city_skin_ability AS SELECT city_skin AS city_skid, lv AS buff_cell_id, pick('全体武将攻击,全体武将防御,全体武将兵力', lv) || '+' || (quality * lv * 20) AS desc
  FROM cfg_city_skin, levels WHERE lv <= 3;

-- States: what they build together, their daily tasks, their guard.
CREATE TABLE cfg_lv_state AS SELECT lv, nice(5000 * pow(2, lv)) AS exp, pick('国家初立,可招降名将,可攻打县城,可铸造国器,可攻打郡城,可发动国战,可攻打州城,可招降大将,可攻打皇城,天下一统', lv) AS desc1 FROM levels
  WHERE lv <= 10;
CREATE TABLE cfg_state_build AS SELECT b.lv AS build, l.lv, nice(500 * b.lv * pow(1.5, l.lv)) AS coin, nice(500 * b.lv * pow(1.5, l.lv)) AS wood,
  nice(400 * b.lv * pow(1.5, l.lv)) AS food, 20 * b.lv * l.lv AS exp, 5 * b.lv AS face FROM levels b, levels l WHERE b.lv <= 10 AND l.lv <= 10;
CREATE TABLE cfg_state_task AS SELECT lv AS id, pick('剿灭流寇,国家建设,采集资源,协防盟友,攻打城池,募集士兵,研究科技,赛季攻城,赛季守城', lv) AS name, pick('50,10,20,5,3,5000,3,5,5', lv) + 0 AS count,
  (SELECT group_concat('18|' || (s.lv * 10) || ',16001|' || s.lv, ';') FROM levels s WHERE s.lv <= 8) AS resource, 1 AS min_lv,
    CASE WHEN lv > 7 THEN lv ELSE 0 END AS value FROM levels WHERE lv <= 9;
CREATE TABLE cfg_state_guard AS SELECT l.lv AS state_lv, s.lv AS state, t.lv AS type, pick('魏武卒,白毦兵,解烦军', s.lv) || pick('·步,·弓,·骑', t.lv) AS name,
  l.lv * 1000 AS count FROM levels l, levels s, levels t WHERE l.lv <= 10 AND s.lv <= 3 AND t.lv <= 3;

-- Famous cities: their rooms level by level, and what a season's score earns.
CREATE TEMP TABLE room(type INTEGER, outer INTEGER, name TEXT, desc TEXT, value INTEGER, item INTEGER);
INSERT INTO room VALUES
  (10001, 0, '粮仓', '每次收获粮食|{1}', 5000, 3),
  (10002, 0, '冶坊', '每次收获铁矿|{1}', 3000, 4),
  (10003, 0, '钱庄', '每次收获银币|{1}', 5000, 1),
  (10004, 0, '木厂', '每次收获木材|{1}', 5000, 2),
  (10011, 0, '骑兵营房', '可驻扎骑兵|{1}', 2000, 0),
  (10012, 0, '步兵营房', '可驻扎步兵|{1}', 2000, 0),
  (10013, 0, '弓兵营房', '可驻扎弓兵|{1}', 2000, 0),
  (11003, 1, '驿道', '行军速度提升|{1}%', 2, 0),
  (11004, 1, '演武台', '攻城时武将攻击提升|{1}', 100, 0),
  (11005, 1, '瓮城', '守城时武将防御提升|{1}', 100, 0),
  (11006, 1, '九龙鼎', '全国武将强攻提升|{1}', 50, 0),
  (11007, 1, '祭天台', '全国采集速度提升|{1}%', 10, 0);
CREATE TABLE cfg_new_inner_castle_extra_building AS SELECT type AS building_type, lv, outer AS type, name, desc, value * lv AS value, '#ffcc00' AS color,
  'room_' || type || '.png' AS icon, type >= 11006 AS capital,
  CASE WHEN item > 0 THEN item || '|' || (value * lv) ELSE '' END AS produce FROM room, levels WHERE lv <= 10;
CREATE TABLE cfg_new_inner_castle_score AS SELECT lv AS cid, lv * 5 AS cityScore, lv * 100 AS score, '76|' || (lv * 50) || ',16004|' || lv AS reward FROM levels
  WHERE lv <= 6;
CREATE TABLE cfg_new_inner_personal_reward AS SELECT pick('1,2,4,11,51', lv) + 0 AS rank_min, pick('1,3,10,50,200', lv) + 0 AS rank_max,
  '78|' || (60 - lv * 10) || ',16005|' || (6 - lv) AS reward FROM levels WHERE lv <= 5;
CREATE TABLE cfg_new_inner_rank_reward AS SELECT s.lv AS season, r.lv AS rank_max, '78|' || (40 - r.lv * 10) AS reward_own1, '78|' || (30 - r.lv * 8) AS reward_own2,
  '16005|' || (4 - r.lv) AS reward_own4, '16004|' || (4 - r.lv) AS reward_own5 FROM levels s, levels r WHERE s.lv <= 6 AND r.lv <= 3;
CREATE TABLE cfg_new_inner_week_reward AS SELECT lv * 200 AS point, '76|' || (lv * 20) || ',14008|' || lv AS award FROM levels WHERE lv <= 6;
CREATE TABLE cfg_new_inner_flag AS SELECT pick('青龙,白虎,朱雀,玄武,麒麟,凤凰', lv) || '旗' AS name, 5 AS quality, '第' || lv || '赛季的荣耀军旗' AS note FROM levels WHERE lv <= 6;
CREATE TABLE cfg_new_inner_frame AS SELECT pick('青龙,白虎,朱雀,玄武,麒麟,凤凰', lv) || '将军' AS name, 5 AS quality, '第' || lv || '赛季的荣耀头衔' AS note FROM levels WHERE lv <= 6;
