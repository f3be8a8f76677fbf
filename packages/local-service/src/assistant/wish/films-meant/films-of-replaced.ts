import { filmWordOf, filmWordsIn } from '../../../film-names/film-words.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { isTold } from '../clips-wanted/there/planned.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import { isOfAnyStory, type NewClip, newClipsIn, withFilmsOf } from './films-of-new.ts'

const filmsNamed = ({ told }: NewClip): string[] => filmWordsIn(told.topics?.join(' ') ?? '')

/** Whether it may still be of any film: nobody has named one, or a story, or has looked for one */
const isOfAnyFilm = (clip: NewClip): boolean =>
  isOfAnyStory(clip) && !isTold(clip.told) && filmsNamed(clip).length === 0

/** The films of clips that go, without those for which new ones come that are of a film or a story already */
function filmsOpen(gone: string[], named: NewClip[], further: number): string[] {
  const left = [...gone]
  for (const clip of named.slice(further)) {
    const at = left.findIndex((film) => filmsNamed(clip).includes(film))
    left.splice(Math.max(0, at), 1)
  }
  return left
}

/** What comes in the place of a clip comes from the film of that clip, unless a message says from where, or what it tells. */
export function withFilmsOfReplaced(plan: Wish, facts: Facts): Wish {
  const out = clipsThat(plan, 'replaced')
  const films = new Set(facts.storiesTold().map(({ mediaId }) => filmWordOf(mediaId)))
  if (plan.isDone || out.length === 0 || films.size < 2 || formOf(plan) !== 'clips') return plan
  const gone = out.flatMap((id) => {
    const [film, other] = new Set(facts.filmsIn(id))
    return film && !other ? film : []
  })
  const news = newClipsIn(plan)
  const open = news.filter(isOfAnyFilm)
  const named = news.filter((clip) => !open.includes(clip))
  const coming = filmsOpen(gone, named, Math.max(0, news.length - out.length))
  // "The ferry one is dull, get me others": all of them come for it.
  const isOnlyInstead = new Set(gone).size === 1 && !plan.latest?.acts.includes('more')
  const own = isOnlyInstead ? open.map(() => gone[0]!) : coming.slice(0, open.length)
  if (own.length === 0) return plan
  const shares = own.map((film) => ({ film, count: 1 }))
  return withFilmsOf(plan, open.slice(0, own.length), shares)
}
