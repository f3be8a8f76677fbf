import type { Extent, Shape } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import { isLength, namesWhole, type Reading } from '../../../../requests/index.ts'
import { SHAPES } from '../there/planned.ts'
import type { Said } from './parts-said.ts'

/** What an order surely makes of a clip that it names: it goes, or gets another shape or length. */
export type SureChange = { isOut?: boolean; shape?: Shape; extent?: Extent; read: Reading }

/** "Put the van in its place": what was named before goes for it. */
export const ITS_PLACE = /\bin (?:its|their) (?:place|stead)\b|\bback for (?:it|them|that)\b/i

/** "The first one wide, too" may want both. */
export const BESIDE =
  /\b(?:too|also|as well|keep|again|both (?:shape|version)s?|versions?|extra|besides|addition\w*|on top|twice)\b/i

/** "All of them square, the ones that we have too" likens clips to others, and wants none twice. */
const LIKENED = /\b(?:ones?|two|three|four|five|others?|rest|have|got) too\b/gi
const wantsBeside = (text: string): boolean => BESIDE.test(text.replaceAll(LIKENED, ' '))

export function extentOf({ read, besides }: Said): Extent | undefined {
  if (besides.some(isLength)) return 'lasting'
  const { length } = read.looks
  return length && (length === 'less' ? 'shorter' : 'longer')
}

/** Nothing where that is left open */
export function sureChangeOf(said: Said, own?: Aspect): SureChange | undefined {
  const { read, besides } = said
  const { acts, subjects, looks } = read
  const isOfOthers = acts.includes('others') || acts.includes('more')
  if ((isOfOthers || subjects.includes('back')) && ITS_PLACE.test(read.text))
    return { isOut: true, read }
  if (isOfOthers || subjects.includes('cut') || !besides.every(isLength)) return undefined
  const extent = extentOf(said)
  // "A square goat as well, keep the upright one" takes none out.
  const isOut = acts.includes('tool') || !wantsBeside(read.text)
  const aspect = looks.aspect === 'own' || looks.aspect === own ? undefined : looks.aspect
  // "These two square, but drop the last": what goes gets no look.
  if (subjects.includes('delete')) return isOut && !extent && !aspect ? { isOut, read } : undefined
  if (!aspect && !extent) return undefined
  return aspect && wantsBeside(read.text)
    ? undefined
    : { shape: aspect && SHAPES[aspect], extent, read }
}

/** A further version of a clip, in its own shape and perhaps another length */
export type FurtherVersion = SureChange & { shape: Shape }

/** "The ferry ones square, too, only half as long": the version in which an order surely wants a clip, whether or not the old one stays */
export function furtherVersionOf(said: Said, own?: Aspect): FurtherVersion | undefined {
  const { read, besides } = said
  const { text, acts, subjects, looks } = read
  const { aspect } = looks
  const isOfOthers = acts.includes('others') || acts.includes('more')
  const isOfMore = subjects.some((each) => each === 'delete' || each === 'cut' || each === 'back')
  if (isOfOthers || isOfMore || !besides.every(isLength) || !wantsBeside(text)) return undefined
  if (!aspect || aspect === 'own' || aspect === own) return undefined
  return { shape: SHAPES[aspect], extent: namesWhole(text) ? 'longer' : extentOf(said), read }
}

/** What several orders make of a clip together; nothing where one of them leaves that open */
export function changeBy(named: { change?: SureChange }[]): SureChange | undefined {
  const changes = named.flatMap(({ change }) => change ?? [])
  const [first] = changes
  if (!first || changes.length < named.length) return undefined
  const ofLength = changes.find(({ extent }) => extent)
  return {
    isOut: changes.some(({ isOut }) => isOut),
    shape: changes.find(({ shape }) => shape)?.shape,
    extent: ofLength?.extent,
    read: (ofLength ?? first).read,
  }
}
