export { FloatingTeleprompter } from './floating-teleprompter.tsx'
export type { PrompterLabels } from './prompter-bar.tsx'
export { prompterScrollSpeed, SPEED_RANGE, useSteadyScroll } from './prompter-scrolling.ts'
export { PROMPTER_WIDTH, type PrompterPosition } from './use-prompter-position.ts'
