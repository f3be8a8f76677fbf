import type { Brief } from '../../conversations/brief.ts'
import type { MessagePart } from '../../conversations/conversation-shelf.ts'
import { clipsThat } from '../../conversations/planned-clips.ts'
import { isOfWholeFilms } from '../../film-names/film-words.ts'
import { isNameOf } from '../../film-names/film.ts'
import { type HeardVideo, isNothingHeard } from '../../media/heard-video.ts'
import { filled, listed, REPLIES } from '../../replies.ts'
import {
  type AskedTopic,
  placeOfTopic,
  topicsTogether,
  wantsCutaway,
} from '../../requests/index.ts'
import { askedIn } from '../film/asked-in.ts'

const { unheard } = REPLIES

/** "3 clips of our wedding" are of all that was filmed there, and "the wedding cake" is not. */
const OCCASION =
  /^(?:\S+ ){0,2}(?:concert|gig|festival|show|performance|recital|wedding|party|birthday|ceremony|holidays?|vacation|trip|journey|tour|hike|match|game|race|tournament|event|evening|weekend)(?: (?:day|party|in|to|at|of|with|from)\b.*)?$/i

/** What comes beside the film is not looked for in it. */
const MATERIAL = /\b(?:logo|photo|picture|image|music)s?\b/i

/** What a brief wants that only words tell, in films of which nobody understands any */
function unheardIn(brief: Brief, videos: HeardVideo[]): string | undefined {
  if (!isNothingHeard(videos)) return undefined
  const { topic, some = [], places, isPauseless, isRetakeless } = askedIn(videos, brief)
  if (brief.goal === 'EDIT')
    return listed([...(isPauseless ? ['the pauses'] : []), ...(isRetakeless ? ['bad takes'] : [])])
  // Clips that are there show what they did, and whoever tells when something comes needs no words.
  const isChange = clipsThat(brief, 'changed').length >= brief.outputs
  if (isChange || places.some(({ isOut }) => !isOut)) return undefined
  const isElsewhere = ({ phrase, stems }: AskedTopic): boolean =>
    isOfWholeFilms(stems) ||
    OCCASION.test(phrase) ||
    MATERIAL.test(phrase) ||
    wantsCutaway(phrase) ||
    videos.some(({ source }) => isNameOf(stems, source))
  const topics = [topic ?? [], some].flat()
  return topicsTogether(topics.filter((each) => !isElsewhere(each) && !placeOfTopic(each.phrase)))
    ?.phrase
}

const clipsOf = (count: number): string => (count === 1 ? '1 clip' : `${count} clips`)

/** Nobody pays for it, and what can be had of these films all the same is offered. */
export function unheardWishOf(
  brief: Brief,
  videos: HeardVideo[],
): { text: string; card: MessagePart } | undefined {
  const topic = unheardIn(brief, videos)
  if (!topic) return undefined
  const { goal, outputs } = brief
  const isEdit = goal === 'EDIT'
  const count = videos.length
  const values = { clips: clipsOf(isEdit ? 1 : outputs), count }
  const clips = offered(unheard.clips, values)
  const whole = offered(count > 1 ? unheard.joined : unheard.whole, values)
  const text = [filled(unheard.wish, { topic }), ...(isEdit ? [] : [unheard.place])].join(' ')
  return { text, card: { type: 'choices', options: isEdit ? [whole, clips] : [clips, whole] } }
}

const offered = ({ label, detail, reply }: typeof unheard.clips, values: object) => ({
  label: filled(label, { ...values }),
  detail,
  reply: filled(reply, { ...values }),
})
