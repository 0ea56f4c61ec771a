/*
 * Describes the editable columns of a white-label site as plain data. GROUPS sets the sections and
 * their order, LABELS and HINTS hold the texts by column name, and nameOf gives the title of a
 * site.
 */
import type { Texts, WhiteLabel } from '../../../contract/sites.ts';

/**
 * An empty company name counts as missing, so the domain stands in for it.
 */
export const nameOf = ({ webname, weburl }: WhiteLabel) => webname || weburl;

/**
 * The columns are one string parted by single spaces, in display order. BrandingSheet splits it
 * and skips names that the loaded row lacks, so a column not listed here cannot be edited there.
 */
export const GROUPS = [
  {
    title: 'Company',
    className: 'wide:grid-cols-2',
    columns: 'webname copyright webtag webemail webmob1 webmob2 timings address1 address2 address3',
  },
  { title: 'Domain & status', className: 'wide:grid-cols-2', columns: 'weburl status' },
  {
    title: 'Prices',
    note: 'The six P-PAN and E-PAN prices change no sale: a member’s plan decides what he pays. But below 94 for P-PAN or 65 for E-PAN the site takes in nobody of that type.',
    className: 'wide:grid-cols-2',
    columns: 'nsdl_rt r_pcoupon r_ecoupon d_pcoupon d_ecoupon sd_pcoupon sd_ecoupon refer_rate',
  },
  {
    title: 'Registration plans',
    note: 'The activation fee of each user type; at 0 nobody can activate. The plan names are only stored: new accounts keep their fixed plans.',
    className: 'wide:grid-cols-3',
    columns: 'retailer distributor supperdistributor r_plan_name d_plan_name sd_plan_name',
  },
];

export const LABELS: Texts = {
  webname: 'Company name',
  webtag: 'Website title',
  webmob1: 'Mobile 1',
  webmob2: 'Mobile 2',
  nsdl_rt: 'NSDL activation fee',
  r_pcoupon: 'Retailer P-PAN price',
  r_ecoupon: 'Retailer E-PAN price',
  d_pcoupon: 'Distributor P-PAN price',
  d_ecoupon: 'Distributor E-PAN price',
  sd_pcoupon: 'Super dist. P-PAN price',
  sd_ecoupon: 'Super dist. E-PAN price',
  refer_rate: 'Refer rate',
  supperdistributor: 'Super distributor',
  r_plan_name: 'Retailer plan',
  d_plan_name: 'Distributor plan',
  sd_plan_name: 'Super distributor plan',
};

export const HINTS: Texts = {
  weburl: 'Its users move along to a new domain.',
  status: 'While it is inactive, its domain shows the main site.',
  refer_rate: 'We pay this bonus, while the owner gets the whole activation fee.',
};
