import type { Aspect } from '@kavrix/service-records'

const SHAPES: [Aspect, name: string][] = [
  ['9:16', 'vertical'],
  ['1:1', 'square'],
  ['16:9', 'horizontal'],
]
/** "4:5", but not "16:9", which there is, and "4:05", which is a time */
const OTHER = /(?<![\d:])(?!16:9|1:1)(\d{1,2}) ?[:x×] ?(\d)(?![\d:]|\.\d)/g

const widthOf = (width: string, height: string): number => Math.log(Number(width) / Number(height))

function nearestTo(width: string, height: string): string {
  const distances = SHAPES.map(([aspect]) => {
    const [own, other] = aspect.split(':') as [string, string]
    return Math.abs(widthOf(own, other) - widthOf(width, height))
  })
  return SHAPES[distances.indexOf(Math.min(...distances))]![1]
}

export type OtherShape = { shape: string; nearest: string }

/** "Put them in 4:5": nobody makes that here, and the shape that comes closest is planned. */
export const withShapesSpelt = (text: string): string =>
  text.replaceAll(OTHER, (_, width: string, height: string) => nearestTo(width, height))

/** The first shape that a message names and that there isn't, with the one that comes closest */
export function otherShapeIn(text: string): OtherShape | undefined {
  const [shape] = text.match(OTHER) ?? []
  return shape ? { shape, nearest: withShapesSpelt(shape) } : undefined
}
