-- What every request needs: the sites, the limits, fingerprint payment and the rights of staff.

CREATE TABLE IF NOT EXISTS settings (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  weburl VARCHAR(100) NOT NULL,
  status VARCHAR(10) NOT NULL DEFAULT 'inactive',
  users INT UNSIGNED NOT NULL DEFAULT 0,
  webname VARCHAR(150) NULL,
  webtag VARCHAR(255) NULL,
  copyright VARCHAR(255) NULL,
  webemail VARCHAR(254) NULL,
  webmob1 VARCHAR(20) NULL,
  webmob2 VARCHAR(20) NULL,
  timings VARCHAR(255) NULL,
  address1 VARCHAR(255) NULL,
  address2 VARCHAR(255) NULL,
  address3 VARCHAR(255) NULL,
  weblogo MEDIUMTEXT NULL,
  webnote TEXT NULL,
  socket VARCHAR(10) NOT NULL DEFAULT 'https://',
  smtp MEDIUMTEXT NULL,
  gateway_api MEDIUMTEXT NULL,
  retailer DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  distributor DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  supperdistributor DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  apiuser DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  refer_rate DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  nsdl_rt DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  nsdl_ad DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  nsdl_md DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  insurance_charge DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  pancard_charge DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  psanew_vle_id_charge DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  payout_charge DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_pcoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_ecoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_p_nsdl DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_p_uti DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_find_pan DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  d_pcoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  d_ecoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  d_p_nsdl DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  d_p_uti DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  d_find_pan DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  sd_pcoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  sd_ecoupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  sd_p_nsdl DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  sd_p_uti DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  sd_find_pan DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  r_plan_name VARCHAR(60) NOT NULL DEFAULT '',
  d_plan_name VARCHAR(60) NOT NULL DEFAULT '',
  sd_plan_name VARCHAR(60) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_settings_weburl (weburl),
  KEY idx_settings_users (users)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS api_throttle (
  k CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  hits INT UNSIGNED NOT NULL DEFAULT 1,
  reset_at DATETIME NOT NULL,
  PRIMARY KEY (k)
) ENGINE=InnoDB;

-- The last run of each background job that ended well.
CREATE TABLE IF NOT EXISTS job_runs (
  job VARCHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  ended_at DATETIME NOT NULL,
  PRIMARY KEY (job)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS api_pay_tokens (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  token_hash CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_hash (token_hash),
  KEY idx_user (user_id)
) ENGINE=InnoDB;

-- An older portal changes a PIN without a word to us; what was made with the old one must not go on paying. Of a plain
-- PIN nobody knows whether it is still the one that a fingerprint stood for: its owner types it once more.
ALTER TABLE api_pay_tokens
  ADD COLUMN IF NOT EXISTS made_with CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '';
UPDATE api_pay_tokens p JOIN loginusers u ON u.id = p.user_id SET made_with = SHA2(t_pin, 256)
WHERE made_with = '' AND t_pin LIKE '$%';

CREATE TABLE IF NOT EXISTS staff_perms (
  user_id INT UNSIGNED NOT NULL,
  perms TEXT NOT NULL DEFAULT '[]',
  proc_cap INT NOT NULL DEFAULT 30,
  ip_list VARCHAR(500) NOT NULL DEFAULT '',
  created_by INT UNSIGNED NOT NULL DEFAULT 0,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  pin_hash VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '',
  PRIMARY KEY (user_id)
) ENGINE=InnoDB;

-- Members entered before staff had a PIN of their own.
ALTER TABLE staff_perms
  ADD COLUMN IF NOT EXISTS pin_hash VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '';

-- What the start last wrote from local.json. Rows that an older portal has changed since are left to it.
CREATE TABLE IF NOT EXISTS configured_rows (
  name VARCHAR(60) NOT NULL,
  digest CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  PRIMARY KEY (name)
) ENGINE=InnoDB;
