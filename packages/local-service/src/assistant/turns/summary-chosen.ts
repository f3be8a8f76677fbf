import type { Brief } from '../../runs/brief.ts'
import { compilationIn } from '../wish/clips-together/compilations.ts'
import { formOf } from '../wish/wish.ts'

/** A summary or a teaser of which somebody has chosen what it shows is from then on a clip that is put together of that. */
export function asPutTogether(plan: Brief): Brief {
  const { request, clips = [] } = plan
  const form = formOf(plan)
  const isOfMany = form === 'summary' || form === 'teaser'
  if (!isOfMany || !clips.some(({ joins }) => joins)) return plan
  const compilation = compilationIn(request)?.kind ?? form
  return {
    ...plan,
    goal: 'CLIPS',
    request: '1 clip',
    clips: clips.map((clip) => (clip.joins ? { ...clip, compilation } : clip)),
  }
}
