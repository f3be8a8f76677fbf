import { SHAPE, shapeIn } from '../../../requests/index.ts'
import { ALL } from '../clips-spoken-of/clips-meant.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { GOING } from '../message/planned-clips.ts'
import { numbered } from './names.ts'

const NEEDLESS = String.raw`(?:do(?:n['’]?t| not)|no longer) (?:need|want|use)|no(?:body| one) (?:needs|wants|watches|likes|uses)|forget(?: about)?|no more|skip|enough(?: of| with)?|no need for|(?:tired|sick) of|done with`
const NEEDED = String.raw`(?:is|are)(?:n['’]t| not| no longer) (?:needed|wanted|used|working)|(?:does(?:n['’]t| not)|never) work\w*|is (?:over|dead|out)`
/** But not "no more wide ones" */
const BARE = String.raw`(?:the |any )?(?<shape>${SHAPE})\b(?! (?:ones?|clips?|videos?|versions?)\b)`
const THOSE = String.raw`(?<those>they|them|those|these|the (?:rest|others?)(?: ones)?)`
const BETWEEN = String.raw`(?:\s*[.,;:!–-]+\s*|\s+)(?:(?:and|so|please|pls|just|you can|let['’]?s) )*`
const GOES = String.raw`(?<going>[^.!?;,]*?)\b${THOSE}(?<behind>[^.!?;,]*)`

const REFUSED = new RegExp(
  String.raw`(?:\b(?:i|we|they) )?(?:\b(?:${NEEDLESS}) ${BARE}|\b${BARE.replace('<shape>', '<other>')}(?: format| stuff| thing)? (?:${NEEDED}))(?: (?:format|stuff|thing|any ?more|after all|now|really|for (?:us|me|them)))*${BETWEEN}${GOES}`,
  'i',
)
const ONLY = new RegExp(
  String.raw`\b(?:only|just|keep)(?: (?:do|keep|need|want))? ${BARE}(?: (?:from now on|now|please|in future|any ?more))*${BETWEEN}${GOES}`,
  'i',
)

/**
 * "Forget landscape, delete those", "only upright from now on, drop the rest": who takes out clips by a shape that was
 * only named means the ones that have it, or all others. They are called by their numbers.
 */
export function withShapesPointedAt(text: string, { shapes = [] }: PresentPlan): string {
  const told =
    (isOut: boolean) =>
    (words: string, ...found: unknown[]): string => {
      const {
        shape,
        other,
        going = '',
        those = '',
        behind = '',
      } = found.at(-1) as Record<string, string | undefined>
      const named = shapeIn(shape ?? other ?? '')
      const places = [...shapes.keys()].filter((at) => (shapes[at] === named) === isOut)
      const isOfThose = /^the /i.test(those) !== isOut
      const isKnown = places.length > 0 && places.length < shapes.length
      const [at, whole] = found.slice(-3) as [number, string]
      const before = whole.slice(0, at)
      // "All of them vertical, and forget landscape, bin those": they are made into others.
      if (isOut && ALL.test(before) && shapeIn(before)) return ''
      return isOfThose && isKnown && GOING.test(going + those + behind)
        ? `${going}${numbered(places)}${behind}`
        : words
    }
  return text.replace(REFUSED, told(true)).replace(ONLY, told(false))
}
