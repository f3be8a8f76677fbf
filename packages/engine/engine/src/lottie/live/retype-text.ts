import type { TextElement } from './player-internals.ts'

const distanceTo = (edges: [number, number], from: number, step: number): number => {
  if (step === 0) return Infinity
  return (edges[step > 0 ? 1 : 0] - from) / step
}

/** How far the baseline runs each way before it leaves the composition, in the text's own units. */
const reachesOf = ({ comp, finalTransform }: TextElement): [before: number, after: number] => {
  const { props } = finalTransform.mat
  const reach = (way: 1 | -1): number =>
    Math.min(
      distanceTo([0, comp.data.w], props[12]!, props[0]! * way),
      distanceTo([0, comp.data.h], props[13]!, props[1]! * way),
    )
  return [reach(-1), reach(1)]
}

const roomOf = (element: TextElement): number => {
  const [before, after] = reachesOf(element)
  const { j: alignment } = element.textProperty.currentData
  if (alignment === 0) return after
  return alignment === 1 ? before : 2 * Math.min(before, after)
}

/**
 * A composition cuts off what doesn't fit in it, and new words come without a size. So they get
 * smaller, around their middle, where they would be wider than it and than the words before.
 */
export const retypeText = (element: TextElement, words: string): void => {
  const { textProperty } = element
  const { boxWidth: usedBefore } = textProperty.currentData
  element.updateDocumentData({ t: words }, 0)
  const { boxWidth, s, lh, ls, sw = 0, ascent } = textProperty.currentData
  const share = Math.max(usedBefore, roomOf(element)) / boxWidth
  if (!(share < 1)) return
  const raised = ls + (ascent * (1 - share)) / 2
  element.updateDocumentData({ s: s * share, lh: lh * share, sw: sw * share, ls: raised }, 0)
}
