import { RotateCwIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button, cn, Spinner } from '../../../design-system/index.ts'
import { DocumentPlayerControls } from './document-player-controls.tsx'
import { MissingMediaNotice } from './missing-media-notice.tsx'
import { isLoadedStatus, isPlayingStatus } from './player-controls.ts'
import type { DocumentPlayerState } from './use-document-player.ts'

type PlayerProps = { player: DocumentPlayerState }
type FrameProps = PlayerProps & {
  /** Stands in for the player's first picture. */
  posterUrl?: string | null
}

function PlayerFrame({ player, posterUrl }: FrameProps) {
  const { size, status, setCanvas, play, pause } = player
  const { t } = useTranslation('native-editor')
  const ratio = size.width / size.height
  return (
    <div
      className="relative mx-auto w-full overflow-hidden rounded-extra-large bg-black [--tallest:55vh] lg:[--tallest:70vh]"
      style={{ aspectRatio: ratio, maxWidth: `calc(var(--tallest) * ${ratio})` }}
    >
      <canvas
        ref={setCanvas}
        role="img"
        aria-label={t('document_player.canvas')}
        className="absolute inset-0 size-full"
      />
      <button
        type="button"
        aria-hidden
        tabIndex={-1}
        disabled={!isLoadedStatus(status)}
        className="absolute inset-0 outline-none enabled:cursor-pointer"
        onClick={isPlayingStatus(status) ? pause : play}
      />
      {status === 'loading' && (
        <div className="absolute inset-0 grid place-items-center text-white">
          {posterUrl && (
            <img alt="" src={posterUrl} className="absolute inset-0 size-full object-contain" />
          )}
          <span className="relative rounded-full bg-black/45 p-3">
            <Spinner size="md" />
          </span>
        </div>
      )}
    </div>
  )
}

function PlayerNotice({ player: { error, missingMedia, retry } }: PlayerProps) {
  const { t } = useTranslation('native-editor')
  if (error !== undefined) {
    return (
      <AlertBanner intent="danger">
        <span className="flex-1">{t('document_player.failed')}</span>
        <Button size="sm" variant="ghost" intent="danger" onClick={retry}>
          <RotateCwIcon />
          {t('document_player.retry')}
        </Button>
      </AlertBanner>
    )
  }
  return <MissingMediaNotice assetIds={missingMedia} />
}

export function DocumentPlayerView({
  player,
  posterUrl,
  className,
}: FrameProps & { className?: string }) {
  return (
    <div data-status={player.status} className={cn('flex w-full flex-col gap-3', className)}>
      <PlayerFrame player={player} posterUrl={posterUrl} />
      <DocumentPlayerControls player={player} />
      <PlayerNotice player={player} />
    </div>
  )
}
