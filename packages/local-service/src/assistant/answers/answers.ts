import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { StoredConversation } from '../conversation/conversation-shelf.ts'
import { videosIn } from '../conversation/conversation-videos.ts'
import { filmsOf } from '../films/films-spoken-of.ts'
import { heardFilmsOf } from '../films/films-wanted.ts'
import type { Asked } from '../questions/questions-asked.ts'
import type { Offer } from '../wish/offer.ts'
import { type Collaborators, createDrafts } from './drafts.ts'
import type { Reply } from './reply.ts'
import { writtenOut } from './written-out.ts'

/** What the assistant says next in a conversation. */
export type Answerer = (
  conversation: StoredConversation,
  language: string,
  /** What the plan that it would show leads to */
  foreseen?: Foreseen,
) => Reply

export function createAnswerer(collaborators: Collaborators): Answerer {
  const { media } = collaborators
  const draftIn = createDrafts(collaborators)

  return (conversation, language, foreseen) => {
    const draft = draftIn(conversation, language, foreseen)
    const { card, planned, asides, isHelp, ways, titles, isOfClips, ...words } = draft
    const { messages } = conversation
    const replyWith = (asked?: Asked[], offers?: Offer[]): Reply => {
      const beside = asides?.told(asked) ?? []
      // Whoever has asked about the film goes on from what it says.
      if (!offers || (card && !isHelp))
        return {
          text: writtenOut(words, beside, messages),
          words: { ...words, told: [...words.told, ...beside] },
          card,
          ways,
        }
      const text = writtenOut({ ...words, question: undefined }, beside, messages)
      return { text, card: offers.length > 0 ? { type: 'choices', options: offers } : undefined }
    }
    const reply = { ...replyWith(), planned, titles, isOfClips }
    if (!asides?.questions.length) return reply
    const used = { media: videosIn(conversation, media) }
    const heard = heardFilmsOf(conversation, collaborators)
    const films = filmsOf(conversation, media).map(({ mediaId }) => mediaId)
    const isOffered = !card || isHelp === true
    return { ...reply, open: { ...asides, ...used, heard, films, replyWith, isOffered } }
  }
}
