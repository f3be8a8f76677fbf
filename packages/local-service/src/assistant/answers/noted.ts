import { REPLIES } from '../replies.ts'
import { changesPlan, type Wish } from '../wish/wish.ts'
import { wholePlanOf } from './plans-told/plan.ts'

/** "Square, please", before anybody knows how many there are to be */
function looksNotedIn({ latest }: Wish): string[] {
  const { aspect, level } = latest?.said.looks ?? {}
  return [
    ...(aspect && aspect !== 'own' ? [REPLIES.shapes[aspect]] : []),
    ...(level === 'basic' || level === 'advanced' ? [REPLIES.ways[level]] : []),
  ]
}

/** Whoever has told more than the question needs is to see that it was heard. */
export function notedIn(wish: Wish, media: string[]): string[] {
  const { latest, request, goal, count = 0 } = wish
  const looks = looksNotedIn(wish)
  const isChange = latest?.isChange && changesPlan(latest.acts)
  const isNoted = isChange || looks.length > 0
  if (!goal || !isNoted) return []
  const plan = wholePlanOf({ goal, request, outputs: goal === 'CLIPS' ? count : 1, media })
  return [REPLIES.noted.replace('{plan}', () => [plan, ...looks].join(', '))]
}
