/*
 * Joins the two ways of signing in on one screen. Both hooks get the same `createSocialSession`
 * and the same `onSignedIn`, so either one that succeeds leads to the same place. Their states go
 * to two separate blocks, and the browser block steps back to an alternative when Google is
 * offered.
 */
import type { Subscribe } from '@kavrix/desktop-bridge'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'

import { featureHomePath } from '../../foundation/configuration/index.ts'
import { useSession } from '../../foundation/session/index.ts'
import { BrowserSignInBlock } from './browser-sign-in-block.tsx'
import { GoogleSignInBlock } from './google-sign-in-block.tsx'
import { useBrowserHandoffSignIn } from './use-browser-handoff-sign-in.ts'
import { type NativeGoogleSignIn, useNativeGoogleSignIn } from './use-native-google-sign-in.ts'

export type DesktopSignInScreenProps = {
  google: NativeGoogleSignIn
  openSignInPage: () => Promise<void>
  onHandoff: Subscribe<string>
}

export function DesktopSignInScreen({
  google,
  openSignInPage,
  onHandoff,
}: DesktopSignInScreenProps) {
  const { t } = useTranslation('desktop')
  const { createSocialSession } = useSession()
  const navigate = useNavigate()
  // Has to stay the same between renders, because the hand-off hook subscribes again whenever it
  // changes. Replacing the history entry keeps Back from returning to the sign-in page, and `/`
  // serves when no feature home path is given.
  const onSignedIn = useCallback(() => {
    void navigate(featureHomePath() ?? '/', { replace: true })
  }, [navigate])
  // Passed as the initializer, so the answer is fixed for the life of the screen and the layout
  // does not change midway. It is called without its object and must not rely on `this`.
  const [isGoogleOffered] = useState(google.isAvailable)
  const googleSignIn = useNativeGoogleSignIn({ google, createSocialSession, onSignedIn })
  const browserSignIn = useBrowserHandoffSignIn({
    openSignInPage,
    onHandoff,
    createSocialSession,
    onSignedIn,
  })

  return (
    <main className="grid min-h-dvh place-items-center bg-surface-variant p-6 dark:bg-background">
      <section className="flex w-full max-w-md flex-col gap-6 rounded-card border border-outline bg-surface p-8 text-center text-balance shadow-medium">
        <img src="/brand/favicon.svg" alt="" className="mx-auto size-14" />
        <header className="flex flex-col gap-2">
          <h1 className="text-headline-1">{t('sign_in.title')}</h1>
          <p className="text-body-1 text-on-surface-muted">{t('sign_in.description')}</p>
        </header>
        {isGoogleOffered && (
          <GoogleSignInBlock
            state={googleSignIn.state}
            onSignIn={googleSignIn.signIn}
            onCancel={googleSignIn.cancel}
          />
        )}
        <BrowserSignInBlock
          status={browserSignIn.status}
          isAlternative={isGoogleOffered}
          onOpenBrowser={browserSignIn.openBrowser}
        />
      </section>
    </main>
  )
}
