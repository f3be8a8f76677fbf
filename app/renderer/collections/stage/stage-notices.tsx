/*
 * Holds the messages laid over a player that has nothing to play, and the spacer that takes the
 * place of its controls. Each notice picks its translated texts and an icon or spinner, and passes
 * them to the shared player notice. An action is shown only if the caller gives a link or a
 * handler for it.
 */
import { CircleAlertIcon, FilmIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { PlayerNotice } from '../../clip-tools/studio/player/index.ts'
import { Button, Icon, Spinner } from '../../design-system/index.ts'
import type { RenderView } from '../../publishing/renders/index.ts'

const usePlayerTexts = () => useTranslation('collection_v2', { keyPrefix: 'player' }).t

export function NotExportedNotice({ editorHref }: { editorHref: string | null }) {
  const { t } = useTranslation('collection_v2')
  // The link replaces the history entry, so going back from the editor does not lead to this page
  // again. A null address leaves the button out.
  const action = editorHref && (
    <Button asChild size="sm">
      <Link to={editorHref} replace viewTransition>
        {t('header.open_editor')}
      </Link>
    </Button>
  )
  return (
    <PlayerNotice
      title={t('player.not_exported_title')}
      body={t('player.not_exported_body')}
      action={action}
    >
      <Icon size="lg" intent="muted">
        <FilmIcon />
      </Icon>
    </PlayerNotice>
  )
}

export function PreparingNotice() {
  const t = usePlayerTexts()
  return (
    <PlayerNotice title={t('preparing_title')} body={t('preparing_body')}>
      <Spinner size="md" intent="main" />
    </PlayerNotice>
  )
}

/**
 * The value of `of` is the stem of the text keys: "render_failed" reads render_failed_title and
 * render_failed_body, so a new value needs both texts.
 */
export function FailureNotice({
  of,
  onRetry,
}: {
  of: 'error' | 'render_failed'
  onRetry?: () => void
}) {
  const t = usePlayerTexts()
  const action = onRetry && (
    <Button size="sm" onClick={onRetry}>
      {t('retry')}
    </Button>
  )
  return (
    <PlayerNotice title={t(`${of}_title`)} body={t(`${of}_body`)} action={action}>
      <Icon size="lg" intent="error">
        <CircleAlertIcon />
      </Icon>
    </PlayerNotice>
  )
}

export function RenderWaitingState({ view }: { view: RenderView }) {
  const t = usePlayerTexts()
  // Only a running render has a progress: 0.4 becomes 40 percent. Others say that they wait for
  // other renders or, failing that, that they are queued.
  const body =
    view.kind === 'rendering'
      ? t('render_progress_body', { percent: Math.round(view.progress * 100) })
      : t(view.kind === 'waiting-for-others' ? 'render_waiting_body' : 'render_queued_body')
  return (
    <PlayerNotice title={t('render_title')} body={body}>
      <Spinner size="md" intent="main" />
    </PlayerNotice>
  )
}

/** Keeps the picture as large as it is with its controls. */
export function ControlsRoom() {
  return <div className="h-9" />
}
