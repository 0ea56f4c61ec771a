export interface Policy {
  title: string;
  /** In the breadcrumb. */
  crumb: string;
  icon: 'file' | 'shield' | 'wallet';
  sub: string;
  sections: readonly (readonly [heading: string, ...paragraphs: string[]])[];
}

/** The id of a section: "Eligibility" is `eligibility`. */
export const sectionSlug = (heading: string) =>
  heading
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
