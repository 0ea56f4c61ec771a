/** What the service tells the app page about this installation, in its block `kavro-settings`. */
export type ClientSettings = {
  /** True in the demo world, where the pieces of the kit can be looked at. */
  demo?: boolean;
  /** In a demo, the page that shows the text messages. */
  simulators?: string;
  /** The payment gateway's published checkout script. */
  checkout_script?: string;
  /** The base address of the directory of PIN codes. */
  pin_codes?: string;
  /** The Android package lies ready for download. */
  android_app?: boolean;
  /** The company's pages elsewhere. */
  linkedin?: string;
  youtube?: string;
};
