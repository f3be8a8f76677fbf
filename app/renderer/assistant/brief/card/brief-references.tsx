import { GlobeIcon, ImageIcon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { AgentBrief, Conversation } from '../../../foundation/api/index.ts'
import { fileTitleOf } from '../../resources/index.ts'
import { linkHostOf } from '../brand/brand-links.ts'
import { BriefChip } from './brief-line.tsx'

export const REFERENCE_ICONS = { web: GlobeIcon, image: ImageIcon, video: VideoIcon }

export type BriefReference = {
  /** Null for a medium that the conversation doesn't describe. */
  name: string | null
  kind: keyof typeof REFERENCE_ICONS
  use: 'style' | 'format' | 'both'
  mediaId: string | null
}

/** The links, then the media. */
export function briefReferencesOf(
  { refs }: AgentBrief,
  media: Conversation['media'],
): BriefReference[] {
  return [
    ...(refs?.links ?? []).map(({ url, kind, use }) => ({
      name: linkHostOf(url),
      kind,
      use,
      mediaId: null,
    })),
    ...(refs?.media ?? []).map(({ mediaId, use }): BriefReference => {
      const { fileName, contentType } = media?.[mediaId] ?? {}
      return {
        name: fileName ? fileTitleOf(fileName) : null,
        kind: contentType?.startsWith('image/') ? 'image' : 'video',
        use,
        mediaId,
      }
    }),
  ]
}

export function BriefReferenceChips({ references }: { references: BriefReference[] }) {
  const { t } = useTranslation('assistant')
  if (references.length === 0) return null
  return (
    <ul className="flex flex-wrap gap-2 border-t border-outline px-5 py-3">
      {references.map(({ name, kind, use }, index) => (
        <BriefChip
          key={index}
          icon={REFERENCE_ICONS[kind]}
          label={t('brief.reference.label', {
            name: name ?? t('chip.unnamed'),
            use: t(`brief.reference.use.${use}`),
          })}
        />
      ))}
    </ul>
  )
}
