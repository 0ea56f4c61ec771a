let made = 0;

/** What a leader types to open a shop; everybody has papers of his own. */
export function new_member(changes: Record<string, unknown> = {}) {
  const number = String(1000 + ++made);
  return {
    usertype: 'retailer',
    owner_name: 'Nisha Kale',
    shop_name: 'Kale Stores',
    mobile_no: `960000${number}`,
    email_id: `Nisha${number}@example.in`,
    pan_no: `nkvpk${number}n`,
    uid_no: `33001001${number}`,
    address: '3 Market Yard',
    state: '19',
    pin_code: '411001',
    gender: 'Female',
    dob: '1992-05-17',
    p_coupon: '107',
    e_coupon: '72',
    p_nsdl: '107',
    p_uti: '107',
    find_pan: '30',
    ...changes,
  };
}
