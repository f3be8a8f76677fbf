/** What a form starts from. */
export type PostSuggestionText = {
  title: string
  description: string
  hashtags: readonly string[]
  suggestionId: string
}

/**
 * Also passed to the caption's error message as its values.
 */
export const INSTAGRAM_CAPTION_LIMITS = { hashtags: 30, mentions: 20 }

/** Each entry of the hashtags may hold several, with or without their sign. */
export function suggestionDescription(data: PostSuggestionText | null): string {
  if (!data) return ''
  // An entry is split at whitespace, so "sea  #boat" becomes "#sea #boat", and a blank entry,
  // whose match is null, adds nothing.
  const hashtags = data.hashtags
    .flatMap((entry) => entry.match(/\S+/g) ?? [])
    .map((tag) => (tag.startsWith('#') ? tag : `#${tag}`))
    .join(' ')
  return [data.description, hashtags].filter(Boolean).join('\n\n')
}

/** At most so many text units, and never half an emoji. */
export function truncateUnits(text: string, maxUnits: number): string {
  // A cut through a surrogate pair leaves its first half at the end, which is dropped, so the
  // result may be one unit shorter than the maximum.
  return text.length <= maxUnits ? text : text.slice(0, maxUnits).replace(/[\uD800-\uDBFF]$/, '')
}

export function truncateUtf8(text: string, maxBytes: number): string {
  // encodeInto stops before a character that no longer fits, and its read counts units of the
  // source text, which is what slice expects.
  return text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(maxBytes)).read)
}

type YoutubeTextIssue =
  | 'validation_required'
  | `youtube.${'forbidden_chars' | 'rejected_by_youtube'}`

export function youtubeTextIssue(text: string, isRejected: boolean): YoutubeTextIssue | undefined {
  if (text.trim() === '') return 'validation_required'
  if (/[<>]/.test(text)) return 'youtube.forbidden_chars'
  return isRejected ? 'youtube.rejected_by_youtube' : undefined
}

export function instagramCaptionIssue(caption: string) {
  // The patterns need the g flag; without it match would stop at the first hit.
  const countOf = (pattern: RegExp) => caption.match(pattern)?.length ?? 0
  // Exactly 30 hashtags pass and 31 do not.
  if (countOf(/#[\p{L}\p{N}_]+/gu) > INSTAGRAM_CAPTION_LIMITS.hashtags)
    return 'caption_too_many_hashtags'
  const hasTooManyMentions = countOf(/@[\p{L}\p{N}._]+/gu) > INSTAGRAM_CAPTION_LIMITS.mentions
  return hasTooManyMentions ? 'caption_too_many_mentions' : undefined
}
