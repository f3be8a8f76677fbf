import {
  messageLineOf,
  type PlanLine,
  type Reading,
  readingOf,
  withPlanLines,
} from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'
import { countOfAll } from './count-of-all.ts'
import { shorterFilmMs } from './film-share.ts'
import { linksIn } from './links.ts'
import { changesPlan, type Facts, goalOf, type Wish } from './wish.ts'

/** Whether it tells anything of the clips themselves, and not only of their look. */
const tellsOfClips = ({ about, without, told, places, ...said }: Reading): boolean =>
  [about, without, told, places].some(({ length }) => length > 0) ||
  [said.length, said.isPauseless, said.isRetakeless].some(Boolean)

/** "Bruno, please!" wants a clip of him. */
const isOfOneTopic = ({ about, form, impliedForm }: Reading): boolean =>
  about.length === 1 && (form ?? impliedForm) === undefined

/** Who names no form may leave no doubt about it all the same. */
function goalIn(said: Reading): Goal | undefined {
  const { form, impliedForm } = said
  if (impliedForm === 'summary' && (form ?? 'edit') === 'edit') return 'CLIPS'
  if (isOfOneTopic(said)) return 'CLIPS'
  return (form ?? impliedForm) && goalOf((form ?? impliedForm)!)
}

const countIn = (said: Reading, { count }: Wish, facts: Facts): number | undefined =>
  countOfAll(said.count ?? (isOfOneTopic(said) ? 1 : count), said.text, facts)

/** What somebody wants before there is any plan. */
export function firstWishOf(earlier: Wish, message: string, facts: Facts): Wish {
  const { videoMs } = facts
  const said = readingOf(message)
  const text = messageLineOf(message)
  const goal = changesPlan(said.acts) ? goalIn(said) : undefined
  const { isForYouTube, level, family, color, wantsColor, aspect } = said.looks
  // What was said before counts, too.
  const isTold = earlier.request !== '' && tellsOfClips(readingOf(earlier.request))
  const isShorterFilm = said.impliedForm === 'summary' && (said.form ?? 'edit') === 'edit'
  const isUnmeasured = isShorterFilm && !said.length && videoMs < Infinity
  const lasting = `about ${shorterFilmMs(text, videoMs) / 1_000} seconds`
  const isSummary = isShorterFilm || said.form === 'summary'
  const isFilm = isShorterFilm || (isForYouTube && (isSummary || goal === 'EDIT'))
  const lines: PlanLine[] = [
    // Before there are any results, "another clip" is one.
    ...(said.isMore ? [['Moments', 'any'] satisfies PlanLine] : []),
    ...(isUnmeasured ? [['Lasting', lasting] satisfies PlanLine] : []),
  ]
  return {
    latest: { text: said.text, acts: said.acts, first: said },
    request: withPlanLines(isTold ? `${earlier.request}\n${text}` : text, lines),
    goal,
    count: isSummary ? 1 : countIn(said, earlier, facts),
    aspect: aspect ?? earlier.aspect ?? (isFilm ? 'own' : undefined),
    level: level ?? earlier.level,
    family: family ?? earlier.family,
    color: color ?? earlier.color,
    wantsColor,
    unclear: said.unclear,
    links: [...new Set([...earlier.links, ...linksIn(message)])],
  }
}
