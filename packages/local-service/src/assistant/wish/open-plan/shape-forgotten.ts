import { SHAPE, shapeIn } from '../../../requests/index.ts'
import { type PlannedClip } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { Wish } from '../wish.ts'
import { asChange, orNone } from './open-plan.ts'

/** "Forget the square", "no wide ones after all" */
const FORGETTING = new RegExp(
  String.raw`^\W*(?:(?:no|oh|ok|okay|but|and|actually|hm+)\b\W*)*(?:forget(?: about)?|skip|scrap|drop|leave out|no) (?:the |those |any )?(?<shape>${SHAPE})s?(?: (?:ones?|versions?|clips?|thing))?(?: (?:please|pls|after all|then|for now))*\W*$`,
  'i',
)

/** An open plan without the versions in a shape that somebody no longer wants: all else of it stays as it is planned. */
export function withShapeForgotten(plan: Wish, text: string, facts: Facts): Wish | undefined {
  const { isDone, before, clips = [] } = plan
  // By itself, as "no square one" asks for no shape.
  const shape = shapeIn(FORGETTING.exec(text)?.groups?.shape ?? '')
  if (isDone || !before?.isDone || !shape) return undefined
  const isMeant = ({ becomes, isBeside, aspect }: PlannedClip): boolean =>
    becomes === 'changed' && isBeside === true && (aspect ?? plan.aspect) === shape
  if (!clips.some(isMeant)) return undefined
  const left = clips.map((clip): PlannedClip =>
    isMeant(clip) ? { projectId: clip.projectId, becomes: 'kept' } : clip,
  )
  const count = plan.count! - clips.filter(isMeant).length
  const latest = asChange(changedWish(before, text, facts).latest!)
  const said = {
    ...latest.said,
    subjects: [],
    passages: [],
    looks: { ...latest.said.looks, aspect: undefined },
  }
  return orNone({ ...plan, clips: left, count }, { ...latest, said, isOfPlanned: true })
}
