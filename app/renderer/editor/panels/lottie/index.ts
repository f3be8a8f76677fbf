export { EditTextPanel } from './edit-text-panel.tsx'
export { LottieIconSwap } from './icons/lottie-icon-swap.tsx'
export { PalettePanel } from './palette/palette-panel.tsx'
