export { historyKeyOf } from './history-keys.ts'
export { useBeforeLeaving } from './use-before-leaving.ts'
export { observedTicksOf, usePlayheadTime, useSessionValue } from './use-playhead-time.ts'
export { usePointerDrag } from './use-pointer-drag.ts'
