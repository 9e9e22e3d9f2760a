/** Whether the system asks for less movement, and word of every change. */
export const reducedMotion = (): MediaQueryList => matchMedia('(prefers-reduced-motion: reduce)')
