import type { PublishedPublicationRef } from '../../foundation/api/index.ts'
import {
  classifyPublishError,
  type PublishFailure,
  type PublishFormValues,
  publishRender,
  type PublishTarget,
  toPublishRenderRequest,
} from '../publications/index.ts'
import {
  RENDER_FAILURE_MESSAGES,
  type RenderOrder,
  type RenderView,
  whenRendered,
} from '../renders/index.ts'
import type { JobContext } from './job.ts'

export type PostOrder = RenderOrder & {
  platform: PublishTarget
  isYoutubeShort: boolean
  values: PublishFormValues
}

export type PostOutcome =
  | { kind: 'posted'; publication: PublishedPublicationRef | undefined }
  | { kind: 'failed'; failure: PublishFailure }
  | { kind: 'stopped' }

export async function runPost(
  order: PostOrder,
  context: JobContext,
  onView: (view: RenderView) => void,
): Promise<PostOutcome> {
  const rendered = await whenRendered(order, { ...context, onView })
  if (rendered.kind === 'stopped') return rendered
  if (rendered.kind === 'failed') {
    const description = RENDER_FAILURE_MESSAGES[rendered.reason]
    return {
      kind: 'failed',
      failure: { title: 'editor:export_form.publish_failed_title', description },
    }
  }
  try {
    const request = toPublishRenderRequest({ ...order, renderId: rendered.render.id }, order.values)
    const [publication] = await publishRender(context.domain, context.cache, request)
    return { kind: 'posted', publication }
  } catch (error) {
    const failure = classifyPublishError(error)
    if (failure.isUnexpected) console.error('Error publishing to social network:', error)
    return { kind: 'failed', failure }
  }
}
