import type { SocialConnection } from '../../foundation/api/index.ts'
import { TIKTOK_PRIVACY_LEVELS, type TiktokPrivacyLevel } from '../publications/index.ts'

/** What an account lets its posts do. */
export type TiktokCreatorInfo = {
  creatorAvatarUrl: string
  creatorUsername: string
  creatorNickname: string
  privacyLevelOptions: readonly TiktokPrivacyLevel[]
  commentDisabled: boolean
  duetDisabled: boolean
  stitchDisabled: boolean
}

/** A connection does not tell what its account allows, so all is offered. */
export function tiktokCreatorInfoOf(
  connection: SocialConnection | null | undefined,
): TiktokCreatorInfo {
  const { name, displayName, profilePictureUrl = '' } = connection ?? {}
  const withoutSign = (text: string | undefined) => text?.replace(/^@/, '') ?? ''
  return {
    creatorAvatarUrl: profilePictureUrl,
    creatorUsername: withoutSign(name || displayName),
    creatorNickname: withoutSign(displayName || name),
    privacyLevelOptions: TIKTOK_PRIVACY_LEVELS,
    commentDisabled: false,
    duetDisabled: false,
    stitchDisabled: false,
  }
}
