export { Fold, STANDARD_EASE, STRONG_EASE, Swap } from './card-motion.tsx'
export { OPTION_LOOK, PickedMark, THREAD_CARD } from './card-look.tsx'
