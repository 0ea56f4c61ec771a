/** What the DTH companies sell, by the look-up service's operator code. */
export interface Pack {
  name: string;
  kind: 'BASE' | 'ADDON';
  language: string;
  quality: string;
  /** Rupees for one month. */
  monthly: number;
}

export const DTH_PACKS: Readonly<Record<string, readonly Pack[]>> = {
  // Airtel DTH
  24: [
    { name: 'Hindi Value Lite', kind: 'BASE', language: 'Hindi', quality: 'SD', monthly: 247 },
    { name: 'Hindi Ultimate 170 channels', kind: 'BASE', language: 'Hindi', quality: 'HD', monthly: 410 },
    { name: 'Bengali Value Sports', kind: 'BASE', language: 'Bengali', quality: 'SD', monthly: 289 },
    { name: 'Kids Mini', kind: 'ADDON', language: 'Hindi', quality: 'SD', monthly: 38 },
  ],
  // Dish TV
  6: [
    { name: 'Swagat Hindi 150 channels', kind: 'BASE', language: 'Hindi', quality: 'SD', monthly: 217 },
    { name: 'Super Family', kind: 'BASE', language: 'Hindi', quality: 'HD', monthly: 365 },
    { name: 'Marathi Joy', kind: 'BASE', language: 'Marathi', quality: 'SD', monthly: 233.5 },
    { name: 'Sports Add-on', kind: 'ADDON', language: 'Hindi', quality: 'HD', monthly: 62 },
  ],
  // Sun Direct
  12: [
    { name: 'Tamil Super Value 190 channels', kind: 'BASE', language: 'Tamil', quality: 'SD', monthly: 189 },
    { name: 'Tamil DPO Pack 1', kind: 'BASE', language: 'Tamil', quality: 'HD', monthly: 272 },
    { name: 'Telugu Value Pack', kind: 'BASE', language: 'Telugu', quality: 'SD', monthly: 199 },
    { name: 'Kannada Mini', kind: 'BASE', language: 'Kannada', quality: 'SD', monthly: 153 },
  ],
  // Tata Sky
  7: [
    { name: 'Hindi Basic 130 channels', kind: 'BASE', language: 'Hindi', quality: 'SD', monthly: 240 },
    { name: 'Premium Sports English', kind: 'BASE', language: 'English', quality: 'HD', monthly: 599 },
    { name: 'Bengali Smart', kind: 'BASE', language: 'Bengali', quality: 'SD', monthly: 225 },
    { name: 'Music Mini', kind: 'ADDON', language: 'Hindi', quality: 'SD', monthly: 25 },
  ],
  // Videocon
  11: [
    { name: 'Gold Hindi 160 channels', kind: 'BASE', language: 'Hindi', quality: 'SD', monthly: 235 },
    { name: 'Diamond HD', kind: 'BASE', language: 'Hindi', quality: 'HD', monthly: 390 },
    { name: 'Punjabi Silver', kind: 'BASE', language: 'Punjabi', quality: 'SD', monthly: 205 },
  ],
};

export const CUSTOMERS = [
  'RAMESH KUMAR',
  'SUNITA DEVI',
  'ABDUL KARIM',
  'PRIYA NAIR',
  'GURPREET SINGH',
  'ANJALI DAS',
  'MOHAN LAL',
  'LAKSHMI IYER',
  'JOSEPH FERNANDES',
  'REKHA PATIL',
] as const;
