/*
 * Turns the state of a native Google attempt into what people see: a waiting note while it runs,
 * otherwise the button to start. Cancelling is offered while Google's page is open and disappears
 * once the session is being created.
 */
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button } from '../../design-system/index.ts'
import { i18nKey, type TranslationKey } from '../../foundation/locale/index.ts'
import type { GoogleSignInFailure, GoogleSignInState } from './use-native-google-sign-in.ts'
import { WaitingNote } from './waiting-note.tsx'

/**
 * The record type demands a text for each failure, so a new code does not compile until it has
 * one. `timeout`, for example, leads to `desktop:sign_in.google_failed.timeout`. Cancelling has no
 * entry because it is not a failure here.
 */
const GOOGLE_SIGN_IN_FAILURE_TEXTS: Readonly<Record<GoogleSignInFailure, TranslationKey>> = {
  'not-configured': i18nKey('desktop:sign_in.google_failed.not_configured'),
  timeout: i18nKey('desktop:sign_in.google_failed.timeout'),
  'state-mismatch': i18nKey('desktop:sign_in.google_failed.state_mismatch'),
  'google-refused': i18nKey('desktop:sign_in.google_failed.google_refused'),
  network: i18nKey('desktop:sign_in.google_failed.network'),
  'session-refused': i18nKey('desktop:sign_in.google_failed.session_refused'),
}

export type GoogleSignInBlockProps = {
  state: GoogleSignInState
  onSignIn: () => void
  onCancel: () => void
}

export function GoogleSignInBlock({ state, onSignIn, onCancel }: GoogleSignInBlockProps) {
  const { t } = useTranslation()
  if (state.phase === 'signing-in') return <WaitingNote text={t('desktop:sign_in.signing_in')} />
  if (state.phase === 'waiting-for-google') {
    return (
      <div className="flex flex-col items-center gap-2">
        <WaitingNote text={t('desktop:sign_in.google_waiting')} />
        <Button variant="ghost" intent="neutral" onClick={onCancel}>
          {t('desktop:sign_in.cancel')}
        </Button>
      </div>
    )
  }
  // Reached when idle or failed. A failure adds its alert above the same button, so trying again
  // is the same action as starting.
  return (
    <div className="flex flex-col gap-3">
      {state.phase === 'failed' && (
        <AlertBanner intent="danger">{t(GOOGLE_SIGN_IN_FAILURE_TEXTS[state.failure])}</AlertBanner>
      )}
      <Button size="lg" onClick={onSignIn}>
        {t('desktop:sign_in.continue_with_google')}
      </Button>
    </div>
  )
}
