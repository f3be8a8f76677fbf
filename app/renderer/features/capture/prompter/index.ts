export { FloatingTeleprompter } from './floating-teleprompter.tsx'
export { SPEED_RANGE, useSteadyScroll } from './prompter-scrolling.ts'
export { PROMPTER_WIDTH, type PrompterPosition } from './use-prompter-position.ts'
