import { filled, REPLIES } from '../replies.ts'
import type { Results } from '../wish/facts.ts'
import type { ClipOption } from '../wish/offers/chosen-clips.ts'
import type { Wish } from '../wish/wish.ts'
import { apartTold } from './clips-told/clips-told.ts'
import type { Draft } from './reply.ts'

const { which } = REPLIES

function questionOf(question: string, results: Results, start = 0): Draft {
  const options = results.titles.map((title, at): ClipOption => {
    const number = filled(which.number, { number: start + at + 1 })
    const apart = apartTold(results, at)
    return { label: `“${title}”`, detail: [number, ...apart].join(', '), reply: number }
  })
  return { told: [], question, card: { type: 'choices', options } }
}

/** "I'd like to keep the sea": whether the others are to go */
function whetherOthersGo({ titles }: Results, going: number[]): Draft {
  const kept = [...titles.keys()].filter((at) => !going.includes(at))
  const listed = (names: string[]): string => new Intl.ListFormat('en').format(names)
  const clips = listed(kept.map((at) => filled(which.name, { number: at + 1 })))
  const { question, only, all } = which.others
  const options = [
    {
      ...only,
      detail: listed(kept.map((at) => `“${titles[at]}”`)),
      reply: filled(only.reply, { clips }),
    },
    all,
  ]
  return { told: [], question, card: { type: 'choices', options } }
}

/** Nobody can tell which of the finished clips are meant: whoever has said it chooses one. */
export function whichClipsOf({ results, latest }: Wish): Draft {
  if (latest?.isKeeping) return whetherOthersGo(results!, latest.spoken.places)
  if (latest?.isOfSomeGoing) return whichGoOf(results!)
  // Those that went are counted behind those that are there.
  return latest?.gone
    ? questionOf(which.back, latest.gone, results!.titles.length)
    : questionOf(which.meant, results!)
}

/** "Two are enough" doesn't say which. */
export const whichGoOf = (there: Results): Draft => questionOf(which.going, there)
