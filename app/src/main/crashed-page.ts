import type { Locale } from '@kavrix/desktop-bridge'
import type { DesktopPlatform, DesktopWindow } from '@kavrix/desktop-shell'

import { APP_ORIGIN } from '../shared/app-origin.ts'
import { spokenLanguageOf } from './spoken-language.ts'

type Notice = { message: string; detail: string; button: string }

const OPENED_HOME: Record<Locale, Notice> = {
  en: {
    message: 'The page you were on crashed twice in a row',
    detail: "That's why Kavrix has opened Home. Everything that was saved is still there.",
    button: 'OK',
  },
  es: {
    message: 'La página en la que estabas ha fallado dos veces seguidas',
    detail: 'Por eso Kavrix ha abierto Inicio. Todo lo que estaba guardado sigue ahí.',
    button: 'Aceptar',
  },
  fr: {
    message: 'La page où vous étiez a planté deux fois de suite',
    detail: 'Kavrix a donc ouvert l’accueil. Tout ce qui était enregistré est toujours là.',
    button: 'OK',
  },
  it: {
    message: 'La pagina in cui eri si è bloccata due volte di seguito',
    detail: 'Per questo Kavrix ha aperto la Home. Tutto ciò che era salvato è ancora lì.',
    button: 'OK',
  },
  pt: {
    message: 'A página em que você estava falhou duas vezes seguidas',
    detail: 'Por isso o Kavrix abriu o Início. Tudo o que estava salvo continua lá.',
    button: 'OK',
  },
}

/** Should Home crash as well, it opens again only after the person has seen the notice. */
export const openHomeAfterRepeatedCrash = (
  { application, dialogs }: Pick<DesktopPlatform, 'application' | 'dialogs'>,
  window: DesktopWindow,
): void => {
  const { button, ...texts } = OPENED_HOME[spokenLanguageOf(application.locale)]
  let isTelling = false
  let hasCrashed = false
  window.onRepeatedCrash(async () => {
    hasCrashed = true
    if (isTelling) return
    isTelling = true
    while (hasCrashed) {
      hasCrashed = false
      window.load(`${APP_ORIGIN}/`).catch((error: unknown) => {
        console.error('Could not open Home after a crash', error)
      })
      await dialogs.ask(window.contents, {
        kind: 'warning',
        ...texts,
        buttons: [button],
        defaultIndex: 0,
        cancelIndex: 0,
      })
    }
    isTelling = false
  })
}
