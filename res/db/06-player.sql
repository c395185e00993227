-- The player: levels, offices, nobility, buffs and drill.
CREATE TABLE cfg_lv_role AS SELECT lv AS role_lv, nice(80 * pow(lv, 2.2) + 100) AS role_exp, 10 + lv / 10 AS role_point FROM levels;

CREATE TABLE cfg_lv_office AS SELECT lv AS office_lv, pick('布衣,里正,亭长,县尉,县令,都尉,郡丞,太守,校尉,中郎将,刺史,州牧,偏将军,卫将军,车骑将军,骠骑将军,大将军,太尉,大司马,丞相', lv + 1) AS office_name,
  '全体武将攻击+' || (lv * 20) || '，防御+' || (lv * 20) || '，兵力+' || (lv * 60) AS office_desc, CASE lv WHEN 0 THEN 0 ELSE nice(50 * pow(1.6, lv)) END AS need_point,
  CASE WHEN lv > 0 THEN '1|' || nice(1000 * pow(1.8, lv)) END AS need_item, 'atk|' || (lv * 20) || ';def|' || (lv * 20) || ';blood|' || (lv * 60) AS hero_stat
  FROM (SELECT 0 AS lv UNION ALL SELECT lv FROM levels) WHERE lv < 20;

CREATE TABLE cfg_vip AS SELECT lv AS vip, CASE lv WHEN 0 THEN 0 ELSE nice(60 * pow(2.1, lv)) END AS need_exp, 1 + lv AS tili_buy, 300 + lv * 60 AS building_ts,
  lv * 200 AS tech_res_rate, lv * 300 AS soldier_rate,
  lv * 100 AS battle_move_rate, 5000 AS talent_battle_move_rate, 5000 AS talent_soldier_rate, lv >= 3 AS swap_mission, lv * 100 AS gift_price_show,
    lv * 40 AS gift_price_cost,
  CASE WHEN lv > 0 THEN (16000 + min(6, 1 + lv / 3)) || '|1,11020|' || lv || ',13002|' || (2 * lv) || ',14008|' || lv || CASE lv WHEN 8 THEN ',200|2000203'
    WHEN 12 THEN ',200|2000307' ELSE '' END ELSE '' END AS gift
  FROM (SELECT 0 AS lv UNION ALL SELECT lv FROM levels) WHERE lv <= 14;
CREATE TABLE cfg_vip_desc AS SELECT vip, '免费加速|' || (building_ts / 60) || '分钟|1,体力购买|每日' || tili_buy || '次|2' || CASE WHEN vip > 0 THEN ',募兵速度|+'
  || (soldier_rate / 100) || '%|3,研究速度|+' || (tech_res_rate / 100) || '%|4,行军速度|+' ||
  (battle_move_rate / 100) || '%|5' ELSE '' END || CASE WHEN swap_mission THEN ',战役|可直接扫荡|6' ELSE '' END AS desc FROM cfg_vip;
CREATE TABLE cfg_vip_chief AS SELECT vip, vip * 5 AS rate FROM cfg_vip;

-- Offers for the nobility. condition: groups of player level ranges "1|from|to" in which an offer stands.
CREATE TABLE cfg_vip_shop(id INTEGER, itemid INTEGER, name TEXT, desc TEXT, free_buy_itemid INTEGER, vip_free_level INTEGER, vip_free_buy INTEGER,
  vip_max_buy INTEGER, vip_gold INTEGER, max_gold INTEGER,
  gold_inc INTEGER, item_effect_time INTEGER, condition TEXT);
INSERT INTO cfg_vip_shop SELECT lv, 17200 + lv, i.name, i.desc, 0, 3, 1, 5, 20, 100, 10, 0, '1|1|200' FROM levels JOIN cfg_item i ON itemid = 17200 + lv
  WHERE lv <= 4;
INSERT INTO cfg_vip_shop SELECT 10 + t.lv * 10 + g.lv, 300 + t.lv, pick('步兵,弓兵,骑兵', t.lv) || '营', '立即获得' || (g.lv * 1000) || '名' || pick('步兵,弓兵,骑兵', t.lv) || '。', 0,
  5, 1, 3, 30 * g.lv, 120 * g.lv, 15 * g.lv, 0,
  '1|' || (g.lv * 40 - 39) || '|' || (g.lv * 40) FROM levels t, levels g WHERE t.lv <= 3 AND g.lv <= 5;
INSERT INTO cfg_vip_shop SELECT 68 + lv, 30 + lv, i.name, i.desc, 0, 99, 0, 1, 100, 100, 0, 86400, '1|1|200' FROM levels JOIN cfg_item i ON itemid = 30 + lv
  WHERE lv <= 9;
INSERT INTO cfg_vip_shop VALUES (100, 23, '自动建造', '工匠自行升级建筑，连续工作24小时。', 0, 99, 0, 1, 80, 80, 0, 86400, '1|20|200');
CREATE TABLE cfg_gift_shop AS SELECT lv AS id, t.column1 AS type, pick('新手礼包,建设礼包,募兵礼包,打造礼包,名将礼包,国器礼包,佳人礼包,兵书礼包', lv) AS desc FROM levels, (VALUES (1), (2)) t
  WHERE lv <= 8;

-- Timed helps. Those of the server have ids by what they help: 1000 gathering, 3000 recruiting, 3101 the harvest of the centre.
CREATE TABLE cfg_buff(buffid INTEGER, name TEXT, desc TEXT);
INSERT INTO cfg_buff VALUES
  (1000, '丰年', '采集速度提升'), (1001, '银市兴旺', '银币采集提升'), (1002, '伐木时节', '木材采集提升'), (1003, '五谷丰登', '粮食采集提升'), (1004, '铁山开采', '铁矿采集提升'), (1005, '淘金热潮', '元宝采集提升'),
  (3000, '全民皆兵', '募兵速度提升'), (3001, '步兵征召', '步兵招募提升'), (3002, '弓兵征召', '弓兵招募提升'), (3003, '骑兵征召', '骑兵招募提升'), (3101, '皇城丰收', '皇城产量提升');
CREATE TABLE cfg_buff_cell AS SELECT lv AS buff_cell_id, pick('攻击,防御,兵力,行军,采集,募兵', lv) AS name, lv * 100 AS value FROM levels WHERE lv <= 6;
CREATE TABLE cfg_buff_user AS SELECT lv AS buffid, lv AS type, pick('武将攻击提升10%,武将防御提升10%,活动期间攻击提升20%,活动期间防御提升20%,行军速度提升20%,募兵速度提升50%,战后恢复三成伤兵,流寇兵力减少20%,战役经验提升20%',
  lv) AS desc,
  pick('1000,1000,2000,2000,2000,5000,3000,2000,2000', lv) + 0 AS int_value, 28800 AS time FROM levels WHERE lv <= 9;
INSERT INTO cfg_buff_user VALUES (18405, 10, '对南蛮军行军耗时减半', 5000, 28800), (18406, 11, '对南蛮军行军耗时加倍', 10000, 28800);
CREATE TABLE cfg_act_buff AS SELECT lv AS bid, pick('士气高昂,粮草充足,天时地利,人困马乏', lv) AS name, pick('攻击提升10%,兵力提升10%,防御提升10%,攻击降低10%', lv) AS desc FROM levels
  WHERE lv <= 4;

-- The counsellor's drill: ranks for marching, gathering and defending, earned by beating monsters.
CREATE TABLE cfg_military AS SELECT (l.lv - 1) * 3 + t.lv AS mid, t.lv AS mtype, l.lv AS mlv, l.lv AS add_column, 2 + l.lv AS wild_count,
  1 + l.lv / 3 AS add_order_sign, 40 + l.lv * 8 AS need_userlv
  FROM levels t, levels l WHERE t.lv <= 3 AND l.lv <= 10;
CREATE TABLE cfg_lv_army AS SELECT lv, 40 + lv * 8 AS need_userlv, lv AS add_column FROM levels WHERE lv <= 10;
CREATE TABLE cfg_lv_order_sign AS SELECT lv, lv * 20 AS need_exp FROM levels WHERE lv <= 20;
CREATE TABLE cfg_order_sign AS SELECT l.lv, t.lv AS sub_type, 1 AS sub_param_int, l.lv * 50 AS value FROM levels l, levels t WHERE l.lv <= 20 AND t.lv <= 3;
CREATE TABLE cfg_military_ground AS SELECT lv AS id, 40 + lv * 15 AS need_lv, lv * 3600 AS ts FROM levels WHERE lv <= 6;
