import { type ComponentProps, type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { FinishedClips } from './finished-clips.tsx'
import { FoldToggle } from './fold-toggle.tsx'

type StayingClipsProps = ComponentProps<typeof FinishedClips> & { price: ReactNode }

/** The finished clips that a plan leaves alone, folded away until somebody wants something of one. */
export function StayingClips({ price, ...props }: StayingClipsProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const { listed, brief } = props
  const kept = new Set(
    brief.clips!.flatMap(({ projectId, becomes }) => (becomes === 'kept' ? projectId : [])),
  )
  const count = listed.filter(({ projectId }) => kept.has(projectId)).length
  const [isOpen, setOpen] = useState(count < listed.length)
  const ownRef = useRef<HTMLDivElement>(null)
  const toggle = () => {
    flushSync(() => setOpen(!isOpen))
    ownRef.current?.scrollIntoView({ block: 'nearest' })
  }
  return (
    <div ref={ownRef} className="mt-1 scroll-mb-4">
      <div className="flex items-center justify-between gap-4">
        <FoldToggle isOpen={isOpen} onToggle={toggle}>
          {count > 0 ? t('staying', { count }) : t('title')}
        </FoldToggle>
        {price}
      </div>
      {isOpen && (
        <>
          <p className="mt-1 mb-3 text-caption text-on-surface-muted">{t('hint')}</p>
          <FinishedClips {...props} />
        </>
      )}
    </div>
  )
}
