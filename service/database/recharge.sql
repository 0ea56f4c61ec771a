-- Recharges that the customer pays at a gateway: what to recharge once the money is there.

CREATE TABLE IF NOT EXISTS recharge_intents (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  intent_id CHAR(24) NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  gateway VARCHAR(20) NOT NULL,
  pay_order VARCHAR(80) NOT NULL,
  number VARCHAR(30) NOT NULL,
  operator VARCHAR(20) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  total DECIMAL(12,2) NOT NULL,
  state VARCHAR(16) NOT NULL DEFAULT 'awaiting',
  recharge_order VARCHAR(40) NULL,
  message VARCHAR(250) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  expires_at DATETIME NOT NULL,
  updated_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_intent (intent_id),
  UNIQUE KEY uq_pay_order (pay_order),
  KEY idx_user_state (user_id, state),
  KEY idx_state_exp (state, expires_at)
) ENGINE=InnoDB;
