/*
 * Draws the browser way of signing in from a status it is given; it holds no state. Failures show
 * an alert above the button and running steps show a waiting note, one at a time because there is
 * a single status.
 */
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button } from '../../design-system/index.ts'
import type { BrowserSignInStatus } from './use-browser-handoff-sign-in.ts'
import { WaitingNote } from './waiting-note.tsx'

export type BrowserSignInBlockProps = {
  status: BrowserSignInStatus
  /** Google's button stands above, so this one keeps quiet. */
  isAlternative: boolean
  /**
   * Can be called again while waiting for the browser, since the button is disabled just during
   * `signing-in`.
   */
  onOpenBrowser: () => void
}

export function BrowserSignInBlock({
  status,
  isAlternative,
  onOpenBrowser,
}: BrowserSignInBlockProps) {
  const { t } = useTranslation('desktop')
  // Used when this is the main way in. As the alternative, the button keeps its `open_web` label
  // in every status, even while waiting.
  const mainLabel =
    status === 'waiting-for-browser' ? t('sign_in.open_again') : t('sign_in.open_browser')

  return (
    <div className="flex flex-col gap-3">
      {status === 'browser-failed' && (
        <AlertBanner intent="danger">{t('sign_in.browser_failed')}</AlertBanner>
      )}
      {status === 'handoff-failed' && (
        <AlertBanner intent="danger">{t('sign_in.handoff_failed')}</AlertBanner>
      )}
      {status === 'waiting-for-browser' && <WaitingNote text={t('sign_in.waiting')} />}
      {status === 'signing-in' && <WaitingNote text={t('sign_in.signing_in')} />}
      <Button
        variant={isAlternative ? 'ghost' : 'solid'}
        intent={isAlternative ? 'neutral' : 'main'}
        size={isAlternative ? 'md' : 'lg'}
        disabled={status === 'signing-in'}
        onClick={onOpenBrowser}
      >
        {isAlternative ? t('sign_in.open_web') : mainLabel}
      </Button>
    </div>
  )
}
