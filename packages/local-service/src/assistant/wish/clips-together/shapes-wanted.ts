import type { Aspect } from '@kavrix/service-records'

import { type Reading, shapeOfPlace, shapesOfEachIn } from '../../../requests/index.ts'
import { wantsShapeBeside } from '../finished-clips/versions-kept.ts'

/** The shapes in which a message wants what is put together: "wide and square", "and a square version, too" */
export function shapesWanted({ text, looks }: Reading, own: Aspect[]): Aspect[] {
  const ofEach = shapesOfEachIn(text)
  if (ofEach.length > 0) return ofEach
  const aspect = looks.aspect ?? shapeOfPlace(text)
  if (!aspect || aspect === 'own') return own
  const isBeside = own.every((each) => wantsShapeBeside(text, each, aspect))
  return isBeside ? [...own, aspect] : [aspect]
}
