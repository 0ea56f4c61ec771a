-- The ledger of every wallet, the plans that price each sale, and promotions.

-- A key named "sums" holds every column that reports add up, so that they need not read the rows.
CREATE TABLE IF NOT EXISTS paymentreq (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  web_url VARCHAR(255) NOT NULL DEFAULT '',
  date_time DATETIME NOT NULL,
  user VARCHAR(100) NOT NULL,
  bank VARCHAR(255) NOT NULL DEFAULT '',
  mode VARCHAR(30) NOT NULL,
  type VARCHAR(6) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  balance DECIMAL(12,2) NULL,
  reference VARCHAR(100) NOT NULL DEFAULT '',
  orderid VARCHAR(100) NULL,
  remark VARCHAR(500) NULL,
  status VARCHAR(10) NOT NULL DEFAULT 'success',
  is_payout TINYINT UNSIGNED NOT NULL DEFAULT 0,
  policy_data MEDIUMTEXT NULL,
  bank_details TEXT NULL,
  payout_amt DECIMAL(12,2) NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pr_orderid (orderid),
  KEY idx_pr_user_sums (user, date_time, id, status, mode, type, amount),
  KEY idx_pr_ref_mode (reference, mode),
  KEY idx_pr_mode_sums (mode, status, date_time, type, amount),
  KEY idx_pr_date_sums (date_time, id, user, mode, status, type, amount)
) ENGINE=InnoDB;

-- 1 in the rows that we write, NULL in those of an older portal on the same database. The tables of orders have it too.
ALTER TABLE paymentreq ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;

-- A top-up that its gateway has called failed. Somebody may still pay it at the second attempt.
ALTER TABLE paymentreq ADD COLUMN IF NOT EXISTS failed_at_gateway TINYINT UNSIGNED NOT NULL DEFAULT 0;

-- Orders at Razorpay for the fee of an account, until their end is known.
CREATE TABLE IF NOT EXISTS activation_orders (
  order_id VARCHAR(60) NOT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (order_id),
  KEY idx_ao_created (created_at)
) ENGINE=InnoDB;

-- What busy accounts earned on past days, summed from the ledger. It may be emptied: a job fills it again.
CREATE TABLE IF NOT EXISTS commission_days (
  user VARCHAR(100) NOT NULL,
  day DATE NOT NULL,
  sums MEDIUMTEXT NOT NULL,
  PRIMARY KEY (user, day)
) ENGINE=InnoDB;

-- An older release counted bills of insurers among insurance policies: its sums are made anew.
ALTER TABLE commission_days ADD COLUMN IF NOT EXISTS classes TINYINT UNSIGNED NOT NULL DEFAULT 0;
DELETE FROM commission_days WHERE classes < 1;

-- What was wrong with the books when they were taken over from an older portal: by how much balances differed from
-- their rows, and a digest of each order or movement that broke a rule. Written once, in one transaction.
CREATE TABLE IF NOT EXISTS books_opening (
  username VARCHAR(60) NOT NULL,
  difference DECIMAL(14,2) NOT NULL,
  PRIMARY KEY (username)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS books_past (
  offence CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  PRIMARY KEY (offence)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS totalbalance (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  web_url VARCHAR(255) NOT NULL DEFAULT '',
  date_time DATETIME NOT NULL,
  balance DECIMAL(15,2) NOT NULL,
  PRIMARY KEY (id),
  KEY idx_tb_date (date_time)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS banklist (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user VARCHAR(100) NOT NULL,
  bank_name VARCHAR(100) NOT NULL DEFAULT '',
  ac_name VARCHAR(150) NOT NULL DEFAULT '',
  ac_no VARCHAR(40) NOT NULL DEFAULT '',
  bank_ifsc VARCHAR(20) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  KEY idx_bl_user (user)
) ENGINE=InnoDB;

-- Every column but the first four is a rate that the plan editor offers: no other kind belongs here.
CREATE TABLE IF NOT EXISTS plans (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  name VARCHAR(60) NOT NULL,
  user_id INT UNSIGNED NOT NULL DEFAULT 0,
  status VARCHAR(20) NOT NULL DEFAULT 'active',
  Airtel DECIMAL(10,4) NULL DEFAULT 0,
  Airtel_Small DECIMAL(10,4) NULL DEFAULT 0,
  Idea DECIMAL(10,4) NULL DEFAULT 0,
  Vodafone DECIMAL(10,4) NULL DEFAULT 0,
  Vodafone_Small DECIMAL(10,4) NULL DEFAULT 0,
  Jio DECIMAL(10,4) NULL DEFAULT 0,
  Jio_Small DECIMAL(10,4) NULL DEFAULT 0,
  BSNL DECIMAL(10,4) NULL DEFAULT 0,
  BSNL_Special DECIMAL(10,4) NULL DEFAULT 0,
  Airtel_DTH DECIMAL(10,4) NULL DEFAULT 0,
  Dish_TV DECIMAL(10,4) NULL DEFAULT 0,
  Sun DECIMAL(10,4) NULL DEFAULT 0,
  TataPlay DECIMAL(10,4) NULL DEFAULT 0,
  Videocon DECIMAL(10,4) NULL DEFAULT 0,
  googleplay DECIMAL(10,4) NULL DEFAULT 0,
  electricity DECIMAL(10,4) NULL DEFAULT 0,
  fastag DECIMAL(10,4) NULL DEFAULT 0,
  lpgcylinder DECIMAL(10,4) NULL DEFAULT 0,
  postpaid DECIMAL(10,4) NULL DEFAULT 0,
  loanpay DECIMAL(10,4) NULL DEFAULT 0,
  insurancepay DECIMAL(10,4) NULL DEFAULT 0,
  broadband DECIMAL(10,4) NULL DEFAULT 0,
  creditcard DECIMAL(10,4) NULL DEFAULT 0,
  gas DECIMAL(10,4) NULL DEFAULT 0,
  insurance DECIMAL(10,4) NULL DEFAULT 0,
  panfind DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  uti_coupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  p_pan_card DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pl_name (name)
) ENGINE=InnoDB;

-- Prices that the plans of an older portal lack.
ALTER TABLE plans
  ADD COLUMN IF NOT EXISTS e_pan_card DECIMAL(10,2) NOT NULL DEFAULT 0.00,
  ADD COLUMN IF NOT EXISTS uti_ewallet_physical DECIMAL(10,2) NOT NULL DEFAULT 0.00,
  ADD COLUMN IF NOT EXISTS uti_ewallet_epan DECIMAL(10,2) NOT NULL DEFAULT 0.00;

-- New accounts are given these plans by name.
INSERT INTO plans (name) SELECT 'Retailer' WHERE NOT EXISTS (SELECT 1 FROM plans WHERE name = 'Retailer');
INSERT INTO plans (name) SELECT 'Distributor' WHERE NOT EXISTS (SELECT 1 FROM plans WHERE name = 'Distributor');
INSERT INTO plans (name) SELECT 'Super Distributor' WHERE NOT EXISTS (SELECT 1 FROM plans WHERE name = 'Super Distributor');
INSERT INTO plans (name) SELECT 'White Label' WHERE NOT EXISTS (SELECT 1 FROM plans WHERE name = 'White Label');

CREATE TABLE IF NOT EXISTS promo_codes (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  code VARCHAR(30) NOT NULL,
  title VARCHAR(80) NOT NULL DEFAULT '',
  info VARCHAR(200) NOT NULL DEFAULT '',
  services VARCHAR(120) NOT NULL,
  btype VARCHAR(10) NOT NULL DEFAULT 'percent',
  value DECIMAL(10,4) NOT NULL DEFAULT 0,
  max_bonus DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  min_bonus DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  slabs TEXT NOT NULL DEFAULT '[]',
  min_amount DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  max_amount DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  methods TEXT NOT NULL DEFAULT '',
  operators TEXT NOT NULL DEFAULT '',
  usertypes VARCHAR(255) NOT NULL DEFAULT '',
  users TEXT NOT NULL DEFAULT '',
  exclude_users TEXT NOT NULL DEFAULT '',
  new_days INT UNSIGNED NOT NULL DEFAULT 0,
  min_orders INT UNSIGNED NOT NULL DEFAULT 0,
  kyc_only TINYINT(1) NOT NULL DEFAULT 0,
  first_only TINYINT(1) NOT NULL DEFAULT 0,
  per_user INT UNSIGNED NOT NULL DEFAULT 1,
  per_user_day INT UNSIGNED NOT NULL DEFAULT 0,
  per_user_month INT UNSIGNED NOT NULL DEFAULT 0,
  min_gap_hours INT UNSIGNED NOT NULL DEFAULT 0,
  user_bonus_cap DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  total_limit INT UNSIGNED NOT NULL DEFAULT 0,
  budget DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  daily_budget DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  starts_at DATETIME NULL,
  ends_at DATETIME NULL,
  days VARCHAR(20) NOT NULL DEFAULT '',
  hour_from TINYINT UNSIGNED NULL,
  hour_to TINYINT UNSIGNED NULL,
  is_public TINYINT(1) NOT NULL DEFAULT 0,
  tag VARCHAR(30) NOT NULL DEFAULT '',
  sort INT NOT NULL DEFAULT 0,
  note VARCHAR(300) NOT NULL DEFAULT '',
  claim_minutes INT UNSIGNED NOT NULL DEFAULT 30,
  active TINYINT(1) NOT NULL DEFAULT 0,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pc_code (code)
) ENGINE=InnoDB;

-- live is 1 or NULL: one live claim for each customer and service, any number of ended ones.
CREATE TABLE IF NOT EXISTS promo_claims (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  promo_id INT UNSIGNED NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  service VARCHAR(12) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  method VARCHAR(60) NOT NULL DEFAULT '',
  operator VARCHAR(60) NOT NULL DEFAULT '',
  number VARCHAR(60) NOT NULL DEFAULT '',
  bonus DECIMAL(12,2) NOT NULL,
  created_at DATETIME NOT NULL,
  expires_at DATETIME NOT NULL,
  state VARCHAR(10) NOT NULL DEFAULT 'live',
  live TINYINT(1) NULL DEFAULT 1,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pcl_live (user_id, service, live),
  KEY idx_pcl_promo (promo_id, created_at),
  KEY idx_pcl_created (created_at)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS promo_uses (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  claim_id INT UNSIGNED NOT NULL,
  promo_id INT UNSIGNED NOT NULL,
  code VARCHAR(30) NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  usertype VARCHAR(20) NOT NULL DEFAULT '',
  service VARCHAR(12) NOT NULL,
  method VARCHAR(60) NOT NULL DEFAULT '',
  operator VARCHAR(60) NOT NULL DEFAULT '',
  order_id VARCHAR(80) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  bonus DECIMAL(12,2) NOT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pu_claim (claim_id),
  UNIQUE KEY uq_pu_order (service, order_id),
  KEY idx_pu_promo (promo_id, created_at),
  KEY idx_pu_user (user_id, promo_id, created_at),
  KEY idx_pu_created (created_at)
) ENGINE=InnoDB;
