/** What the simulated gateways know of their one merchant, by the names that his settings have. */
export const GATEWAY_KEYS = {
  razorpay_keyId: 'rzp_demo_key',
  razorpay_keySecret: 'demo-razorpay-secret',
  upigateway_token: 'demo-upigateway-token',
  smartupi_token: 'demo-smartupi-token',
  phonepe_mid: 'DEMOMERCHANT',
  phonepe_apikey: 'demo-phonepe-salt',
  payu_merchant_key: 'demokey',
  payu_merchant_salt: 'demo-payu-salt',
};

export const GATEWAY_SECRETS = {
  razorpay_webhook_secret: 'demo-webhook-secret',
  tez_user_token: 'demo-tez-token',
  pay2new_secret: 'demo-pay2new-secret',
};
