/**
 * Text size classes for the scrolling prompter, picked by `textStep` as an index, with the speed
 * range and the look it starts with.
 */
export const PROMPTER_TEXT_STEPS = [
  'text-body-1',
  'text-headline-2',
  'text-[1.3125rem]',
  'text-headline-1',
  'text-display',
]

export const LARGEST_TEXT_STEP = PROMPTER_TEXT_STEPS.length - 1

export const PROMPTER_SPEED_RANGE = { min: 0.3, max: 2, step: 0.1 }

/** `speed` multiplies the scrolling rate. */
export type PrompterLook = { textStep: number; speed: number }

export const FIRST_PROMPTER_LOOK: PrompterLook = { textStep: 2, speed: 1 }
