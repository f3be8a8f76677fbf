/*
 * Gives each creator type an icon and a translation key. The Record type makes the compiler ask
 * for an icon when a type is added.
 */
import {
  BriefcaseIcon,
  Building2Icon,
  GraduationCapIcon,
  type LucideIcon,
  MicIcon,
  MonitorPlayIcon,
  RadioIcon,
  ScissorsIcon,
  ShapesIcon,
  SmartphoneIcon,
} from 'lucide-react'

import type { CreatorType } from '../../foundation/api/index.ts'

export const CREATOR_TYPE_ICONS: Record<CreatorType, LucideIcon> = {
  PODCASTER: MicIcon,
  STREAMER: RadioIcon,
  YOUTUBER: MonitorPlayIcon,
  SHORTS_REELS: SmartphoneIcon,
  EXPERT: GraduationCapIcon,
  BUSINESS: Building2Icon,
  AGENCY: BriefcaseIcon,
  CLIPPER: ScissorsIcon,
  OTHER: ShapesIcon,
}

/** The name under which the catalogues hold a type's label. */
export function creatorTypeKeyOf<Type extends CreatorType>(type: Type): Lowercase<Type> {
  // toLowerCase is typed as a plain string, so the cast restores the literal: SHORTS_REELS gives
  // shorts_reels.
  return type.toLowerCase() as Lowercase<Type>
}
