/*
 * Tells the person what is wrong with the media or the engine, in two independent ways. One is a
 * quiet list of counts for content that is missing or failed; the other is a single line that
 * shows loading, an error or nothing. The error line follows the live session state and offers a
 * retry, which reopens the media through the host.
 */
import { TriangleAlertIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button } from '../../../design-system/index.ts'
import { useSessionValue } from '../../canvas/index.ts'
import { seekToFrame } from '../../commands/index.ts'
import { type EditorHost, type MissingMediaMarks, SERVICE_UNREACHABLE } from '../../host/index.ts'

/** Stands for an error whose own text would mean nothing to the person. */
export const ENGINE_UNSUPPORTED = 'engine-unsupported'

/**
 * Kinds with a count of 0 are left out, and with none left nothing is rendered. One clip can count
 * twice, as blank and as silent.
 */
export function ContentIssues({
  failures,
  missing,
}: {
  failures: number
  missing: MissingMediaMarks
}) {
  const { t } = useTranslation('native-editor')
  const counts = [
    { key: 'media_failures_count', count: failures },
    { key: 'clips_blank_count', count: missing.blank.size },
    { key: 'clips_silent_count', count: missing.silent.size },
  ] as const
  const shown = counts.filter(({ count }) => count > 0)
  if (shown.length === 0) return null
  return (
    <div
      role="status"
      className="flex gap-2.5 rounded-extra-large border border-outline bg-surface p-3 text-caption shadow-small"
    >
      <TriangleAlertIcon aria-hidden className="size-4 shrink-0 text-on-alert-container" />
      <div>
        <p className="font-semibold">{t('content_issues_title')}</p>
        <ul className="mt-1 text-on-surface-muted">
          {shown.map(({ key, count }) => (
            <li key={key}>{t(key, { count })}</li>
          ))}
        </ul>
      </div>
    </div>
  )
}

export function ErrorLine({ host, actionError }: { host: EditorHost; actionError?: string }) {
  const { t } = useTranslation('native-editor')
  const { editor } = host
  // Without a session there is no state, so the fields below are undefined and the line falls back
  // to "loading" unless an action has failed.
  const state = useSessionValue(editor, () => editor?.getState())
  const { error, isMediaMissing, retrying } = state ?? {}
  if (!actionError && !error) {
    return editor ? null : (
      <p role="status" className="text-caption text-on-surface-muted">
        {t('loading')}
      </p>
    )
  }
  // The order matters: the two marker values are translated first, since shown raw they would mean
  // nothing. The missing media text stands only when no action failed, because an action error
  // goes before the session's own error. What remains is shown as a general sentence followed by
  // the raw text.
  const explanationOf = (): string => {
    if (actionError === ENGINE_UNSUPPORTED) return t('engine_unsupported')
    if (actionError === SERVICE_UNREACHABLE) return t('service_unreachable')
    if (!actionError && isMediaMissing) return t('missing_media.picture')
    return `${t('action_failed')} ${actionError ?? error}`
  }
  return (
    <AlertBanner
      intent="danger"
      className="pointer-events-auto w-auto max-w-2xl py-2 shadow-medium"
    >
      <p className="line-clamp-3 wrap-anywhere select-text">
        {explanationOf()}
        {retrying && ` ${t('retrying')}`}
      </p>
      {error && !retrying && editor && (
        <Button
          size="sm"
          variant="tinted"
          intent="basic"
          onClick={() =>
            host.run(async () => {
              await editor.reopenMedia()
              // Seeks to the time the session already reports, so the playhead stays in place. It
              // waits for the reopening, so that the seek acts on the reopened media.
              seekToFrame(host, editor.getObservation().time)
            })
          }
        >
          {t('retry')}
        </Button>
      )}
    </AlertBanner>
  )
}
