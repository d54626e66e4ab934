interface InertProps {
  inert?: boolean;
  pointerEvents?: 'none' | 'auto';
  importantForAccessibility?: 'no-hide-descendants' | 'auto';
}

/** For a view whose whole content is, while `inert`, out of reach of fingers, keys and screen readers. */
export const inertProps = (inert: boolean): InertProps => ({
  pointerEvents: inert ? 'none' : 'auto',
  importantForAccessibility: inert ? 'no-hide-descendants' : 'auto',
});
