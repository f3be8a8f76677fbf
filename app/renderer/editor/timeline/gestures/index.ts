export { ClipGesturesProvider, useClipGestures } from './clip-gestures.tsx'
export { Marquee, type MarqueeHandle } from './marquee.tsx'
