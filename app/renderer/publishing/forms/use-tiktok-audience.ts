import { useState } from 'react'

import { TIKTOK_PRIVACY_LEVELS, type TiktokPrivacyLevel } from '../publications/index.ts'
import type { Disclosure } from './brand-disclosure-fields.tsx'
import { type KeptFields, useKeptChoices } from './kept-fields.ts'

/** In the order in which they replace a level that is not allowed. */
const BRANDED_PRIVACY_LEVELS = TIKTOK_PRIVACY_LEVELS.slice(0, 2)

type Audience = {
  privacyLevel?: TiktokPrivacyLevel
  disclosure: Disclosure
  isSwitched: boolean
}

/** Who sees the post and what it discloses: branded content cannot be private. */
export function useTiktokAudience(
  offered: readonly TiktokPrivacyLevel[],
  kept: { keptFields: KeptFields },
) {
  const { choose, ...chosen } = useKeptChoices(kept)
  const {
    disclosureEnabled = false,
    discloseBrand = false,
    discloseBrandedContent = false,
  } = chosen
  const [isSwitched, setSwitched] = useState(false)
  const audience: Audience = {
    privacyLevel: offered.find((level) => level === chosen.privacyLevel),
    disclosure: { disclosureEnabled, discloseBrand, discloseBrandedContent },
    isSwitched,
  }
  function setAudience({ privacyLevel, disclosure, isSwitched }: Audience): void {
    choose({ privacyLevel, ...disclosure })
    setSwitched(isSwitched)
  }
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
