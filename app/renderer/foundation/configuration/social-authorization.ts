/*
 * Describes the messages of the authorization callbacks and reads an unknown value as one of them
 * or as null. The type field tells which service answered and whether with a code or an error.
 */
import { catch as orElse, z } from 'zod/mini'

export const TIKTOK_AUTH_SCOPES = 'user.info.basic,video.publish,video.upload'
export const INSTAGRAM_AUTH_SCOPES = 'instagram_business_basic,instagram_business_content_publish'

const plainCode = z.object({ type: z.enum(['TWITCH_CODE', 'YOUTUBE_CODE']), code: z.string() })

/**
 * A state that is missing or no string becomes null, so it can't fail a message whose code is
 * fine.
 */
const codeWithState = z.object({
  type: z.enum(['TIKTOK_CODE', 'INSTAGRAM_CODE']),
  code: z.string(),
  state: orElse(z.nullable(z.string()), null),
})

const refusal = z.object({
  type: z.enum(['TIKTOK_ERROR', 'INSTAGRAM_ERROR', 'YOUTUBE_ERROR']),
  error: z.string(),
})

const socialAuthMessage = z.union([plainCode, codeWithState, refusal])

/** What an authorization callback page posts back to the page that opened it. */
export type SocialAuthMessage = z.infer<typeof socialAuthMessage>

/**
 * Doesn't throw on a mismatch: the failed parse has no data, which becomes null. Fields outside
 * the schema are dropped.
 */
export function parseSocialAuthMessage(value: unknown): SocialAuthMessage | null {
  return socialAuthMessage.safeParse(value).data ?? null
}
