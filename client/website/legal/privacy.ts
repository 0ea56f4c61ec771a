/*
 * Holds the privacy policy as plain data, with no logic of its own. Each section is an array whose
 * first string is the heading and whose further strings are its paragraphs, so a new paragraph is
 * one more string and a new section one more array. PRODUCT and COMPANY are filled in once, when
 * the module loads. A heading is also the source of an anchor: sectionSlug turns it into the id of
 * its section.
 */
import { PRODUCT } from '../../frame/product.ts';
import { COMPANY } from '../site-content.ts';
import type { Policy } from './policy.ts';

/**
 * Rewording a heading moves its anchor: "What we collect" gives `what-we-collect`, and a link with
 * the old id no longer finds the section. Two headings that differ only in case or punctuation
 * would share one id, and a lookup by id finds just the first. Only the strings in backticks can
 * take in PRODUCT or COMPANY; in a quoted one the placeholder would be printed as it stands. The
 * curly apostrophe in the text does not end a single-quoted string.
 */
export const privacy: Policy = {
  title: 'Privacy Policy',
  crumb: 'Privacy Policy',
  icon: 'shield',
  sub: `What ${PRODUCT} knows about you, why we need it, and how we keep it safe.`,
  sections: [
    [
      'Our commitment',
      `${COMPANY}, which distributes ${PRODUCT}, respects your privacy. We ask only for what a service needs, use it only for the purposes named here, and do not sell it to anybody.`,
      'This policy covers our website, our app and the services offered through them. It is published under the Information Technology Act, 2000 and its rules, and belongs to our terms and conditions.',
    ],
    [
      'What we collect',
      'When you register: your name, your shop’s name, mobile number, e-mail address, postal address, PAN and Aadhaar number, and for the identity verification (KYC) the documents and pictures that it asks for.',
      'When you use the platform: your orders with their amounts and results, your wallet’s movements, the customer details that you enter for an order, your messages to our support, and bank details for payments to you.',
      'For your safety: the time, network address and kind of device of each sign-in. The app uses the camera, your contacts or your location only after you have allowed it, and only for the function that needs it.',
    ],
    [
      'How we use it',
      'We use this information to run your account, to place your orders and pay your commission, to send you codes, receipts and notices, to answer your questions, to prevent fraud, to improve the platform, and to keep the books and records that the law requires.',
    ],
    [
      'Sharing of information',
      'An operator, biller, bank, payment gateway or identity service receives only what it needs to carry out your order or to verify you. Companies of our own group that help us run the platform are bound by this policy.',
      'We give information to courts, police, tax and other authorities when the law obliges us to, or when it is needed to prevent or investigate fraud.',
    ],
    [
      'Security',
      'Connections are encrypted. Signing in takes a password and a one-time code (OTP), and spending money takes a separate transaction PIN, or the fingerprint or screen lock of your own phone, which never leaves it. Every movement of your wallet stands in a ledger that you can read. Never tell anybody your OTP or PIN: we will never ask for them.',
    ],
    [
      'Your choices',
      'You can see your details in your profile and ask us to correct them, remove trusted devices, switch off notifications on your phone, and withdraw a permission that you gave the app. You can ask us for a copy of your information, or to close your account and delete what we are not obliged by law to keep.',
    ],
    [
      'Changes and contact',
      'When this policy changes, the new text stands on this page with its date; we tell you about important changes in the app. For questions or complaints about your information, please write to us through the contact page.',
    ],
  ],
};
