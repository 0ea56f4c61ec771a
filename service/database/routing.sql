-- Recharge and bill orders, the operators we sell, and the outside providers that serve them.

-- In the keys named "sums" the id follows the date, so that they also give a list its order.
CREATE TABLE IF NOT EXISTS recharges (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(40) NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL DEFAULT '',
  number VARCHAR(120) NOT NULL,
  operator_id VARCHAR(20) NOT NULL,
  operator VARCHAR(160) NOT NULL DEFAULT '',
  operator_type VARCHAR(30) NOT NULL DEFAULT '',
  amount DECIMAL(12,2) NOT NULL,
  debit_amt DECIMAL(12,2) NOT NULL,
  balance DECIMAL(12,2) NOT NULL DEFAULT 0,
  status VARCHAR(10) NOT NULL DEFAULT 'pending',
  remark VARCHAR(500) NOT NULL DEFAULT '',
  ref_id VARCHAR(100) NOT NULL DEFAULT '',
  txn_id VARCHAR(100) NOT NULL DEFAULT '',
  api_id INT UNSIGNED NULL,
  is_dispute VARCHAR(10) NOT NULL DEFAULT '',
  request_log MEDIUMTEXT NOT NULL DEFAULT '',
  response_log MEDIUMTEXT NOT NULL DEFAULT '',
  date_time VARCHAR(30) NOT NULL,
  date DATE NOT NULL,
  time DATETIME NOT NULL,
  customername VARCHAR(255) NOT NULL DEFAULT '',
  customer_mobile VARCHAR(255) NOT NULL DEFAULT '',
  state VARCHAR(60) NOT NULL DEFAULT '',
  web_url VARCHAR(255) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_rc_order (order_id),
  KEY idx_rc_user_sums (user_id, date, id, status, operator_type, amount, debit_amt),
  KEY idx_rc_number_time (number, time),
  KEY idx_rc_status_time (status, time),
  KEY idx_rc_date_sums (date, id, status, api_id, operator_id, user_id, amount, debit_amt),
  KEY idx_rc_api_txn (api_id, txn_id),
  KEY idx_rc_dispute (is_dispute),
  KEY idx_rc_names (ref_id, txn_id, customername, number, order_id, user_id)
) ENGINE=InnoDB;

ALTER TABLE recharges ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;

-- An administrator made the order successful after it had failed: no word of its provider undoes that.
ALTER TABLE recharges ADD COLUMN IF NOT EXISTS overruled TINYINT UNSIGNED NOT NULL DEFAULT 0;

CREATE TABLE IF NOT EXISTS operator_code (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  operator_id VARCHAR(20) NOT NULL,
  operator_name VARCHAR(120) NOT NULL,
  operator_type VARCHAR(30) NOT NULL,
  is_active CHAR(1) NOT NULL DEFAULT '1',
  plan_operator_name VARCHAR(64) NOT NULL DEFAULT '',
  small_plan_operator_name VARCHAR(64) NOT NULL DEFAULT '',
  amount_type VARCHAR(20) NOT NULL DEFAULT '',
  api_id INT UNSIGNED NULL,
  api_operator_id INT UNSIGNED NULL,
  backup_api_id INT UNSIGNED NULL,
  backup_api_operator_id INT UNSIGNED NULL,
  account_no VARCHAR(100) NULL,
  optional1 VARCHAR(100) NULL,
  optional2 VARCHAR(100) NULL,
  optional3 VARCHAR(100) NULL,
  optional4 VARCHAR(100) NULL,
  optional1_active VARCHAR(3) NOT NULL DEFAULT '0',
  optional2_active VARCHAR(3) NOT NULL DEFAULT '0',
  optional3_active VARCHAR(3) NOT NULL DEFAULT '0',
  optional4_active VARCHAR(3) NOT NULL DEFAULT '0',
  PRIMARY KEY (id),
  UNIQUE KEY uq_oc_operator (operator_id),
  UNIQUE KEY uq_oc_name (operator_name, operator_type),
  KEY idx_oc_type (operator_type, is_active, operator_name)
) ENGINE=InnoDB;

-- Number detection, plan look-ups and the small-amount rates know these twelve by their ids. Where there are some
-- already, those that an older portal has deleted must not come back on sale.
INSERT INTO operator_code
  (id, operator_id, operator_name, operator_type, plan_operator_name, small_plan_operator_name, amount_type)
WITH first (id, operator_id, name, type, plan, small_plan, amount_type) AS (VALUES
  (1, '1', 'Airtel', 'MOBILE', 'Airtel', 'Airtel_Small', 'commission_percent'),
  (2, '2', 'Vi (Idea)', 'MOBILE', 'Idea', '', 'commission_percent'),
  (3, '3', 'Vodafone', 'MOBILE', 'Vodafone', 'Vodafone_Small', 'commission_percent'),
  (4, '4', 'Jio', 'MOBILE', 'Jio', 'Jio_Small', 'commission_percent'),
  (5, '5', 'BSNL', 'MOBILE', 'BSNL', '', 'commission_percent'),
  (6, '6', 'BSNL Special', 'MOBILE', 'BSNL_Special', '', 'commission_percent'),
  (7, '7', 'Airtel DTH', 'DTH', 'Airtel_DTH', '', 'commission_percent'),
  (8, '8', 'Dish TV', 'DTH', 'Dish_TV', '', 'commission_percent'),
  (9, '9', 'Sun Direct', 'DTH', 'Sun', '', 'commission_percent'),
  (10, '10', 'Tata Sky', 'DTH', 'TataPlay', '', 'commission_percent'),
  (11, '11', 'Videocon', 'DTH', 'Videocon', '', 'commission_percent'),
  (12, '12', 'Google Play', 'GOOGLEPLAY', 'Google Play', '', 'commission_percent')
)
SELECT * FROM first WHERE NOT EXISTS (SELECT 1 FROM operator_code);

-- The provider form shows every column of this table: add none that an administrator should not edit.
CREATE TABLE IF NOT EXISTS apis (
  api_id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  api_name VARCHAR(60) NOT NULL,
  api_type VARCHAR(20) NOT NULL DEFAULT 'recharge',
  status CHAR(1) NOT NULL DEFAULT '0',
  balance_status CHAR(1) NOT NULL DEFAULT '0',
  api_url TEXT NOT NULL DEFAULT '',
  api_method VARCHAR(10) NOT NULL DEFAULT 'GET',
  api_format VARCHAR(10) NOT NULL DEFAULT 'JSON',
  headers TEXT NOT NULL DEFAULT '',
  payload TEXT NOT NULL DEFAULT '',
  api_username VARCHAR(255) NOT NULL DEFAULT '',
  api_key TEXT NOT NULL DEFAULT '',
  api_password TEXT NOT NULL DEFAULT '',
  status_value VARCHAR(100) NOT NULL DEFAULT '',
  operator_id_value VARCHAR(100) NOT NULL DEFAULT '',
  apiref_id_value VARCHAR(100) NOT NULL DEFAULT '',
  remark_value VARCHAR(100) NOT NULL DEFAULT '',
  success_value VARCHAR(255) NOT NULL DEFAULT '',
  failed_value VARCHAR(255) NOT NULL DEFAULT '',
  status_check_url TEXT NOT NULL DEFAULT '',
  status_method VARCHAR(10) NOT NULL DEFAULT '',
  status_headers TEXT NOT NULL DEFAULT '',
  status_payload TEXT NOT NULL DEFAULT '',
  dispute_url TEXT NOT NULL DEFAULT '',
  dispute_method VARCHAR(10) NOT NULL DEFAULT 'GET',
  dispute_headers TEXT NOT NULL DEFAULT '',
  dispute_payload TEXT NOT NULL DEFAULT '',
  dispute_status_key VARCHAR(100) NOT NULL DEFAULT '',
  dispute_success_values VARCHAR(255) NOT NULL DEFAULT '',
  callback_status_value VARCHAR(100) NOT NULL DEFAULT '',
  callback_order_id_value VARCHAR(100) NOT NULL DEFAULT '',
  callback_operator_id_value VARCHAR(100) NOT NULL DEFAULT '',
  callback_remark VARCHAR(100) NOT NULL DEFAULT '',
  callback_success_value VARCHAR(255) NOT NULL DEFAULT '',
  callback_failed_value VARCHAR(255) NOT NULL DEFAULT '',
  callback_api_method VARCHAR(10) NOT NULL DEFAULT 'GET',
  balance_check_url TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (api_id)
) ENGINE=InnoDB AUTO_INCREMENT=101;

-- Ids with a meaning of their own. A provider added later gets 101 or more.
INSERT IGNORE INTO apis (api_id, api_name, api_type) VALUES
  (6, 'Disable', 'others'),
  (9, 'Bill information', 'billpay'),
  (51, 'UPI ATM', 'others'),
  (52, 'Plans and operators', 'others');

-- Orders sent here wait for the administrator.
INSERT INTO apis (api_name, api_type, status)
SELECT 'ManualApi', 'recharge', '1' WHERE NOT EXISTS (SELECT 1 FROM apis WHERE api_name = 'ManualApi');

CREATE TABLE IF NOT EXISTS api_operator (
  api_operator_id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  api_id INT UNSIGNED NOT NULL,
  api_name VARCHAR(60) NOT NULL DEFAULT '',
  operator_name VARCHAR(120) NOT NULL,
  operator_type VARCHAR(30) NOT NULL,
  operator_id VARCHAR(100) NULL DEFAULT '',
  is_active CHAR(1) NOT NULL DEFAULT '1',
  PRIMARY KEY (api_operator_id),
  UNIQUE KEY uq_ao_operator (api_id, operator_name, operator_type),
  KEY idx_ao_code (api_id, operator_id)
) ENGINE=InnoDB;

-- Every provider has a code row for every operator, with an empty code until somebody knows it.
INSERT INTO api_operator (api_id, api_name, operator_name, operator_type)
SELECT a.api_id, a.api_name, o.operator_name, o.operator_type
FROM apis a CROSS JOIN operator_code o
WHERE NOT EXISTS (
  SELECT 1 FROM api_operator c
  WHERE c.api_id = a.api_id AND c.operator_name = o.operator_name AND c.operator_type = o.operator_type
);

-- Credentials of single services, one fixed number each: bill information, NSDL e-KYC PAN, UPI ATM,
-- plans and operators, UTI tokens. The operator fills them in.
CREATE TABLE IF NOT EXISTS api (
  api_id INT UNSIGNED NOT NULL,
  api_url VARCHAR(255) NOT NULL DEFAULT '',
  username VARCHAR(255) NOT NULL DEFAULT '',
  api_key TEXT NOT NULL DEFAULT '',
  password TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (api_id)
) ENGINE=InnoDB;

INSERT IGNORE INTO api (api_id) VALUES (9), (10), (51), (52), (56);

-- Which providers an order went to, and what came of it: its refund, its next provider and what reports are believed depend
-- on that. Without an outcome it counts as sent.
CREATE TABLE IF NOT EXISTS order_attempts (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(40) NOT NULL,
  api_id INT UNSIGNED NOT NULL,
  began_at DATETIME NOT NULL,
  outcome VARCHAR(10) NULL,
  txn_id VARCHAR(100) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  KEY idx_oa_order (order_id)
) ENGINE=InnoDB;

-- Orders that wait since before there was this table have been sent to whomever their log names.
INSERT INTO order_attempts (order_id, api_id, began_at)
SELECT r.order_id, a.api_id, r.time
FROM recharges r JOIN apis a ON a.api_id = r.api_id OR r.request_log LIKE CONCAT('%api ', a.api_id, '] -> [%')
WHERE r.status = 'pending'
  AND NOT EXISTS (SELECT 1 FROM order_attempts o WHERE o.order_id = r.order_id);

-- Google Play codes bought from the gift-card provider, sealed.
CREATE TABLE IF NOT EXISTS hubble_recharge (
  order_id VARCHAR(40) NOT NULL,
  user_id INT UNSIGNED NOT NULL DEFAULT 0,
  hubble_id VARCHAR(40) NOT NULL DEFAULT '',
  vouchers TEXT NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (order_id),
  KEY idx_user (user_id)
) ENGINE=InnoDB;
