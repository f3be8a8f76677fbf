import { useState } from 'react'

import { TIKTOK_PRIVACY_LEVELS, type TiktokPrivacyLevel } from '../publications/index.ts'
import { type Disclosure, NO_DISCLOSURE } from './brand-disclosure-fields.tsx'

/** In the order in which they replace a level that is not allowed. */
const BRANDED_PRIVACY_LEVELS = TIKTOK_PRIVACY_LEVELS.slice(0, 2)

type Audience = {
  privacyLevel?: TiktokPrivacyLevel
  disclosure: Disclosure
  isSwitched: boolean
}

/** Who sees the post and what it discloses: branded content cannot be private. */
export function useTiktokAudience(offered: readonly TiktokPrivacyLevel[]) {
  const [audience, setAudience] = useState<Audience>({
    disclosure: NO_DISCLOSURE,
    isSwitched: false,
  })
  const allowed = BRANDED_PRIVACY_LEVELS.filter((level) => offered.includes(level))
  const levelsFor = ({ discloseBrandedContent }: Disclosure) =>
    discloseBrandedContent ? allowed : offered
  const isAllowed = ({ privacyLevel, disclosure }: Audience) =>
    privacyLevel === undefined || levelsFor(disclosure).includes(privacyLevel)

  return {
    ...audience,
    privacyLevels: levelsFor(audience.disclosure),
    isPrivacyAllowed: isAllowed(audience),
    choosePrivacy: (privacyLevel: TiktokPrivacyLevel) =>
      setAudience({ ...audience, privacyLevel, isSwitched: false }),
    disclose(disclosure: Disclosure): void {
      const next = { ...audience, disclosure }
      const [replacement] = allowed
      if (!isAllowed(next) && replacement) {
        return setAudience({ disclosure, privacyLevel: replacement, isSwitched: true })
      }
      setAudience({ ...next, isSwitched: disclosure.discloseBrandedContent && next.isSwitched })
    },
  }
}
