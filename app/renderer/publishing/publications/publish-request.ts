import type { PublishTarget } from './publish-target.ts'

export const TIKTOK_PRIVACY_LEVELS = [
  'PUBLIC_TO_EVERYONE',
  'MUTUAL_FOLLOW_FRIENDS',
  'FOLLOWER_OF_CREATOR',
  'SELF_ONLY',
] as const
export type TiktokPrivacyLevel = (typeof TIKTOK_PRIVACY_LEVELS)[number]

export const YOUTUBE_VISIBILITIES = ['public', 'unlisted', 'private'] as const
export type YoutubeVisibility = (typeof YOUTUBE_VISIBILITIES)[number]

export const YOUTUBE_CATEGORY_IDS = {
  education: 27,
  entertainment: 24,
  howto: 26,
  music: 10,
  news: 25,
  sports: 17,
  tech: 28,
}
export type Category = keyof typeof YOUTUBE_CATEGORY_IDS

/** What a form hands over; each platform reads its own fields. */
export type PublishFormValues = {
  title?: string
  description?: string
  visibility?: YoutubeVisibility
  category?: Category
  privacyLevel?: TiktokPrivacyLevel
  allowComment?: boolean
  allowDuet?: boolean
  allowStitch?: boolean
  disclosureEnabled?: boolean
  discloseBrand?: boolean
  discloseBrandedContent?: boolean
  shareToFeed?: boolean
  aiGenerated?: boolean
  /** Without one the post goes out at once. */
  scheduledDate?: string
  youtubeThumbnailMediaId?: string
  suggestionId?: string
}

export type PublishDestination = {
  renderId: string
  projectId: string
  platform: PublishTarget
  isYoutubeShort: boolean
}

export type PublishRenderRequest = ReturnType<typeof toPublishRenderRequest>

export function toPublishRenderRequest(destination: PublishDestination, values: PublishFormValues) {
  const { renderId, projectId } = destination
  const { suggestionId, scheduledDate } = values
  return {
    renderId,
    projectId,
    ...(suggestionId && { suggestionId }),
    ...(scheduledDate && { scheduleAt: new Date(scheduledDate).toISOString() }),
    ...buildPublishRequest(destination, values),
  }
}

function buildPublishRequest(destination: PublishDestination, values: PublishFormValues): object {
  switch (destination.platform) {
    case 'tiktok':
      return { tiktokData: tiktokPartOf(values) }
    case 'youtube':
      return {
        [destination.isYoutubeShort ? 'youtubeData' : 'youtubeVideoData']: youtubePartOf(values),
      }
    case 'instagramStory':
      return { instagramStoryData: {} }
    case 'instagramReel': {
      const { shareToFeed = true, aiGenerated = false } = values
      const caption = values.description?.trim()
      return { instagramReelData: { ...(caption && { caption }), shareToFeed, aiGenerated } }
    }
  }
}

function tiktokPartOf(values: PublishFormValues) {
  const { title, description, privacyLevel } = values
  if (!privacyLevel) throw new Error('A TikTok post needs a privacy level')
  return {
    title: [title?.trim(), description?.trim()].filter(Boolean).join('\n\n'),
    privacyLevel,
    disableComment: !values.allowComment,
    disableDuet: !values.allowDuet,
    disableStitch: !values.allowStitch,
    ...(values.disclosureEnabled && {
      brandOrganicToggle: values.discloseBrand === true,
      brandContentToggle: values.discloseBrandedContent === true,
    }),
  }
}

function youtubePartOf(values: PublishFormValues) {
  const { title, description, category, visibility, youtubeThumbnailMediaId } = values
  if (!category || !visibility) throw new Error('Invalid YouTube publish data')
  return {
    title,
    description,
    categoryId: YOUTUBE_CATEGORY_IDS[category],
    visibility,
    ...(youtubeThumbnailMediaId && { thumbnailMediaId: youtubeThumbnailMediaId }),
  }
}
