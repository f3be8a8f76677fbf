/** Classes for what fades in from a little lower; each place adds its own duration and delay. */
export const RISING =
  'motion-safe:transition-[opacity,translate] starting:translate-y-1.5 starting:opacity-0'

export const SETTLING_EASE = 'ease-[cubic-bezier(0.22,1,0.36,1)]'
