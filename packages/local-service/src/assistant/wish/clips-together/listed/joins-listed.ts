import type { JoinedClip } from '../../../../runs/brief.ts'
import { isJoined } from '../../../../runs/record/taken.ts'
import type { Facts } from '../../facts.ts'
import { joinsAfter } from '../../joined-clips/joins-after.ts'
import { storiesCalled, withStories } from '../joinable-clips.ts'
import { joinsShownIn } from '../put-together.ts'
import { eachOnce, isSame } from '../stories-found.ts'
import { clipsListedIn, type Listable } from './clips-listed.ts'
import { CLOSING } from './joining-said.ts'
import { namesListedIn, tellsNext } from './names-listed.ts'

/** "… together, the second one first": what an order lists, and what it says of that */
function partedIn(order: string): { list: string; inside: string } {
  if (tellsNext(order)) return { list: order, inside: '' }
  const closing = CLOSING.exec(order)
  const end = closing ? closing.index + closing[0].length : 0
  const [link = ''] =
    (closing
      ? /^[^,.;:!?]*[,.;!?]/
      : /^.*?(?:[.;!?](?= )|,(?= (?:but |and )?(?:without|minus|except|leave out)\b))/i
    ).exec(order.slice(end)) ?? []
  const list = order.slice(0, end + link.length)
  return link && (namesListedIn(list).length > 0 || /\b(?:all|both|everything)\b/i.test(list))
    ? { list, inside: order.slice(list.length) }
    : { list: order, inside: '' }
}

/** What a clip shows that is put together of others comes piece by piece, each as the clip that it has of its own. */
function piecesApart(joins: JoinedClip[], known: Listable, facts: Facts): JoinedClip[] {
  // "Both trailers in one"
  if (joins.every(({ parts }) => isJoined(parts))) return joins
  const singles = known.singles.map((at) => known.joins[at]!)
  const pieces = joins.flatMap((join) =>
    isJoined(join.parts)
      ? joinsShownIn(join.parts, facts).map(
          (piece) => singles.find((single) => isSame(piece, single)) ?? piece,
        )
      : join,
  )
  return eachOnce(pieces)
}

/** What each clip shows that an order puts together; nothing where nobody can tell what it lists */
export function joinsListedIn(
  order: string,
  known: Listable,
  facts: Facts,
): JoinedClip[][] | undefined {
  const { list, inside } = partedIn(order)
  const listedIn = (text: string): JoinedClip[][] | undefined =>
    clipsListedIn(text, known, facts)?.map((joins) => piecesApart(joins, known, facts))
  const lists = listedIn(list)
  if (!inside || !lists) return listedIn(order)
  return lists.map((joins) => {
    const news = joins.filter((join) => !known.joins.includes(join))
    const all = [...known.joins, ...news]
    const names = withStories(known.names, storiesCalled(news, facts))
    const usual = joins.map((join) => all.indexOf(join))
    const told = joinsAfter(inside, { ...known, joins: all, names, usual, own: [] }, facts)
    return told && told !== 'unknown' ? told.joins : joins
  })
}
