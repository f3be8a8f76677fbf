import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { FinishedClips } from './finished-clips.tsx'
import { Folded } from './folded.tsx'

type StayingClipsProps = ComponentProps<typeof FinishedClips> & { price: ReactNode }

/** The finished clips that a plan leaves alone */
export function StayingClips({ price, ...props }: StayingClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const { listed, brief } = props
  const kept = new Set(
    brief.clips!.flatMap(({ projectId, becomes }) => (becomes === 'kept' ? projectId : [])),
  )
  const count = listed.filter(({ projectId }) => kept.has(projectId)).length
  return (
    <Folded
      label={count > 0 ? t('staying', { count }) : t('title')}
      end={price}
      isOpenAtFirst={count < listed.length}
    >
      <p className="mt-1 mb-3 text-caption text-on-surface-muted">{t('hint')}</p>
      <FinishedClips {...props} />
    </Folded>
  )
}
