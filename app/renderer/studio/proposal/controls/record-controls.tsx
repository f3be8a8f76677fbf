/*
 * Lays out the recording controls in three columns, with deletion left of the shutter, finishing
 * right of it and the parts badge in a row above. The buttons come and go with the take's phase
 * and with what the session allows, while the equal outer columns keep the shutter centred.
 * Deletion here takes effect at once, without a question first.
 */
import { CheckIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, keepFocusWithin } from '../../../design-system/index.ts'
import type { ProposalRecorder } from '../../capture/index.ts'
import { PartsBadge } from './parts-badge.tsx'
import { DeleteLastButton, Shutter } from './shutter.tsx'

export function RecordControls({ session }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  const { take, parts } = session
  // Having read everything counts only with a prompter. It changes the button's title and
  // accessible name and adds the pulse, while the visible text stays the same.
  const hasReadAll = session.hasReadAll && session.hasPrompter
  const finishLabel = t(hasReadAll ? 'finish_done' : 'finish')
  // The badge row and the cell for deletion are drawn even when empty. The row keeps its height,
  // and without the cell the shutter would slide into the first column.
  return (
    <div className="grid w-full grid-cols-[minmax(0,1fr)_auto_minmax(0,1fr)] items-center gap-x-3 gap-y-2">
      <div aria-live="polite" className="col-span-3 flex h-7 justify-center">
        {session.hasParts && <PartsBadge session={session} />}
      </div>
      <div ref={keepFocusWithin} className="justify-self-end">
        {take.phase === 'paused' && (
          // The next part's bin is another one, which a double click spares.
          <DeleteLastButton key={take.segmentCount} onClick={() => void session.removeLast()} />
        )}
      </div>
      <Shutter take={take} className="size-16 border-3 border-white/80 bg-black/25 md:size-18" />
      {session.canFinish && (
        <span className="relative flex max-w-full justify-self-start">
          {hasReadAll && (
            <span className="absolute -inset-1 rounded-full bg-white/60 motion-safe:animate-pulse" />
          )}
          <Button
            size="sm"
            shape="pill"
            aria-label={finishLabel}
            title={finishLabel}
            className="relative min-w-0 gap-1 px-2.5"
            onClick={() => void parts.finishTake()}
          >
            <CheckIcon className="shrink-0" />
            <span className="truncate @max-[260px]:sr-only">{t('finish')}</span>
          </Button>
        </span>
      )}
    </div>
  )
}
