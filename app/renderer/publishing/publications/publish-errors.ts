import { AnswerMismatchError, ApiError } from '../../foundation/api/index.ts'
import type { TranslationKey } from '../../foundation/locale/index.ts'

/** What a refused post asks of its form. */
export type PublishFeedback = {
  suggestedScheduleAt?: string
  invalidField?: 'title' | 'description'
  isStoryRefused?: boolean
}

export type PublishFailure = {
  title: TranslationKey
  description: TranslationKey
  reconnect?: 'youtube' | 'own-network'
  feedback?: PublishFeedback
  isUnexpected?: boolean
  /** No readable answer came, so the post may exist. */
  isUnconfirmed?: boolean
}

export type Refusal = {
  /** Status and code, such as "409 PublishScopeMissingException". */
  reason: string
  field?: string | null
  details: Record<string, unknown>
  nextAvailableAt?: string
}

type TextName =
  | `${'youtube' | 'publish'}_scope_missing`
  | 'disconnected'
  | 'invalid_metadata'
  | 'tiktok_limit'
  | `instagram_${'limit' | 'caption' | 'story_not_allowed' | 'too_short' | 'too_long' | 'media'}`
  | 'unconfirmed'

const UNEXPECTED: PublishFailure = {
  title: 'editor:export_form.publish_failed_title',
  description: 'editor:export_form.publish_failed_description',
  isUnexpected: true,
}

/** A gateway says these when it has lost the answer of the service behind it. */
const ANSWER_LOST_STATUSES = [0, 502, 504]

export function refusalOfPost(error: unknown): Refusal | undefined {
  if (!(error instanceof ApiError)) return undefined
  const [entry] = error.errors
  const details = (entry?.details ?? {}) as Refusal['details']
  const { nextAvailableAt } = details
  return {
    reason: `${error.status} ${entry?.code ?? error.code}`,
    field: entry?.field ?? error.field,
    details,
    nextAvailableAt: typeof nextAvailableAt === 'string' ? nextAvailableAt : undefined,
  }
}

export function classifyPublishError(error: unknown): PublishFailure {
  const isAnswerLost =
    error instanceof AnswerMismatchError ||
    (error instanceof ApiError && ANSWER_LOST_STATUSES.includes(error.status))
  if (isAnswerLost) return { ...textsOf('unconfirmed'), isUnconfirmed: true }
  const refusal = refusalOfPost(error)
  return (refusal && failureOf(refusal)) ?? UNEXPECTED
}

function failureOf({
  reason,
  field,
  details,
  nextAvailableAt,
}: Refusal): PublishFailure | undefined {
  const limit = (name: TextName) =>
    nextAvailableAt
      ? { ...textsOf(name), feedback: { suggestedScheduleAt: nextAvailableAt } }
      : undefined
  switch (reason) {
    case '409 YoutubeUploadScopeMissingException':
      return { ...textsOf('youtube_scope_missing'), reconnect: 'youtube' }
    case '409 PublishScopeMissingException':
      return { ...textsOf('publish_scope_missing'), reconnect: 'own-network' }
    case '409 SocialNetworkDisconnectedException':
      return { ...textsOf('disconnected'), reconnect: 'own-network' }
    case '409 TiktokDailyPostLimitReachedException':
      return limit('tiktok_limit')
    case '409 InstagramDailyPostLimitReachedException':
      return limit('instagram_limit')
    case '400 InvalidYoutubeMetadataException':
      if (field !== 'title' && field !== 'description') return undefined
      return { ...textsOf('invalid_metadata'), feedback: { invalidField: field } }
    case '400 InvalidInstagramOptionsException':
      return { ...textsOf('instagram_caption'), feedback: { invalidField: 'description' } }
    case '409 InstagramStoryNotAllowedException':
      return { ...textsOf('instagram_story_not_allowed'), feedback: { isStoryRefused: true } }
    case '422 PublicationMediaNotSupportedException':
      return textsOf(`instagram_${mediaFaultOf(details)}`)
    default:
      return undefined
  }
}

function mediaFaultOf({ constraint, actual, min, max }: Refusal['details']) {
  if (constraint !== 'DURATION' || typeof actual !== 'number') return 'media'
  if (typeof min === 'number' && actual < min) return 'too_short'
  return typeof max === 'number' && actual > max ? 'too_long' : 'media'
}

function textsOf(name: TextName): PublishFailure {
  return {
    title: `editor:export_form.errors.${name}_title`,
    description: `editor:export_form.errors.${name}_description`,
  }
}
