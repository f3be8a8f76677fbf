import { animationOf, FRAMES_PER_SECOND, type Layer, type Pair } from './lottie.ts'

const SECONDS = 4
const FRAMES = SECONDS * FRAMES_PER_SECOND

/** In slot order. The catalogue's palettes also have a dark first and a light fifth colour. */
export const COLOURS = {
  ink: '#14142b',
  accent: '#ff3d6e',
  sun: '#ffd23f',
  mint: '#2ee6c5',
  paper: '#ffffff',
  slate: '#2d2b55',
  violet: '#7c5cff',
}

/** A value that arrives from `away` after a delay in frames, stays, and leaves the same way. */
export function visit<Value>(away: Value, there: Value, delay = 0): Record<number, Value> {
  const end = FRAMES - 1 - Math.round(delay / 2)
  return { [delay]: away, [delay + 16]: there, [end - 10]: there, [end]: away }
}

const fade = (delay = 0) => visit(0, 100, delay)
export const grow = (delay = 0) => visit<Pair>([0, 0], [100, 100], delay)
export const widen = (delay = 0) => visit<Pair>([0, 100], [100, 100], delay)

/** Fades in while it comes the last stretch to its place. */
export function arrive([x, y]: Pair, [dx, dy]: Pair, delay: number) {
  return { at: visit<Pair>([x + dx, y + dy], [x, y], delay), opacity: fade(delay) }
}

export function animator(phase: string, basedOn: string, properties: object, fields: object = {}) {
  const duration = phase === 'in' ? 0.7 : 0.4
  const selector = { basedOn, shape: 'square', feather: 0 }
  return { id: phase, phase, selector, properties, duration, timeGsapEase: 'power3.out', ...fields }
}

export function textClip(text: string, position: Pair, style: object, textAnimators: object[]) {
  const placed = { position, scale: [1, 1], align: 'center', verticalAnchor: 'center' }
  return { type: 'CustomTextClip', text, style: { ...placed, ...style }, textAnimators }
}

/** A fixed word or sign that comes and goes with the animation under it. */
export function labelClip(text: string, position: Pair, style: object) {
  return textClip(text, position, style, [
    animator('in', 'words', { opacity: 0, y: 12 }, { delay: 0.3, duration: 0.5, stagger: 0.2 }),
    animator('out', 'words', { opacity: 0 }, { delay: 0.2, duration: 0.3, stagger: 0 }),
  ])
}

export function lottieClip([width, height]: Pair, layers: Layer[], assets?: object[]) {
  const animation = animationOf([width, height], FRAMES, layers, assets)
  return {
    type: 'CustomLottieClip',
    dataUrl: `data:application/json,${encodeURIComponent(JSON.stringify(animation))}`,
    style: { width, height, position: [width / 2, height / 2], scale: [1, 1] },
  }
}

/** A file in the older editor's format, with a row for each clip from the bottom. */
export function animatedTextOf(...clips: object[]) {
  const colors = Object.values(COLOURS).map((colour, index) => [index + 1, colour])
  return {
    layers: clips.map((clip, index) => ({
      id: `row-${index}`,
      clips: [{ id: `clip-${index}`, startTime: 0, duration: SECONDS, ...clip }],
    })),
    ...(clips.length > 1 && { palette: { id: 'studio', colors } }),
  }
}
