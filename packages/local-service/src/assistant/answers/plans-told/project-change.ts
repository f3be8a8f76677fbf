import type { MediaShelf } from '../../../media/media-shelf.ts'
import { aspectOf } from '../../../projects/clip-document.ts'
import type { ProjectShelf } from '../../../projects/project-shelf.ts'
import { wantsHeadline } from '../../../runs/asked/asked-headline.ts'
import type { StoredConversation } from '../../conversation/conversation-shelf.ts'
import { resourcesSince } from '../../conversation/resources.ts'
import { REPLIES } from '../../replies.ts'
import type { Wish } from '../../wish/wish.ts'
import type { Draft } from '../reply.ts'
import { briefOf } from './brief-writing.ts'
import type { PricedPlans } from './priced-plans.ts'

type Collaborators = { media: MediaShelf; projects: ProjectShelf; propose: PricedPlans['propose'] }

/** A plan that changes a single result: it can show further material, or get another headline. */
export function projectChangeFor(
  conversation: StoredConversation,
  wish: Wish,
  language: string,
  { media, projects, propose }: Collaborators,
): Draft {
  const { userId, messages } = conversation
  const lastRun = messages.findLast(({ parts }) => parts.some(({ type }) => type === 'run'))
  const project = projects
    .allOf(userId)
    .find(({ projectId }) => projectId === wish.baseProject?.projectId)
  if (!project) return { told: [REPLIES.unknownProject] }
  const { projectId, type, width, height } = project
  const resources = resourcesSince(conversation, media, lastRun?.createdAt)
  if (resources.length === 0 && !wantsHeadline(wish.request))
    return { told: [REPLIES.cannotChange] }
  const sources = media
    .allOf(userId)
    .filter(
      ({ projectIds, contentKind }) => contentKind === 'VIDEO' && projectIds.includes(projectId),
    )
  const used = { media: sources.map(({ mediaId }) => mediaId), resources }
  const shaped = { ...wish, aspect: aspectOf({ width, height }) }
  const brief = briefOf(shaped, type === 'CLIP' ? 'CLIPS' : 'EDIT', used, language)
  const text = brief.resources ? REPLIES.changeWithMaterial : REPLIES.change
  return propose(userId, brief, REPLIES.changeSummary, { told: [text] })
}
