/*
 * Shows one card for each entry of ROLES, and each card as a whole is a link to the registration
 * page. The role's colour reaches the icon as a prop and the "Get started" text through --accent.
 */
import { ArrowRight } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import { IconTile } from '../../kit/Icon.tsx';
import { CardGrid } from '../Cards.tsx';
import { Heading } from '../Heading.tsx';
import { ROLES } from '../page-content.ts';

/**
 * The link target is the same for every role and doesn't carry the chosen one. The title is the
 * React key, so roles need different titles. mt-auto pushes "Get started" to the bottom, which
 * lines it up across cards whose texts differ in length.
 */
export const Roles = () => (
  <section className="lp-section">
    <Heading eyebrow="Who it is for" title="Pick the plan that" end="fits your business" />
    <CardGrid columns={4}>
      {ROLES.map(({ title, text, icon, color }, place) => (
        <Link
          key={title}
          to="/register"
          style={{ '--i': place, '--accent': color } as CSSProperties}
          className="lp-rv group grid grid-cols-[auto_1fr] gap-x-4 rounded-card bg-card p-4 shadow-card wide:flex wide:flex-col wide:p-5"
        >
          <IconTile icon={icon} color={color} size={48} />
          <span className="flex flex-1 flex-col wide:mt-4">
            <h3 className="font-semibold text-lg">{title}</h3>
            <span className="mt-0.5 mb-2 text-pretty text-soft wide:mb-4">{text}</span>
            <span className="mt-auto flex items-center gap-1.5 font-semibold text-accent text-dense">
              Get started
              <ArrowRight aria-hidden className="size-4 transition group-hover:translate-x-1" />
            </span>
          </span>
        </Link>
      ))}
    </CardGrid>
  </section>
);
