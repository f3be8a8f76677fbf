import type { Locale } from '@kavrix/desktop-bridge'
import type { DesktopPlatform, DesktopWindow } from '@kavrix/desktop-shell'

import { spokenLanguageOf } from './spoken-language.ts'

type CloseQuestion = { message: string; detail: string; buttons: readonly [string, string] }

/**
 * The page cannot tell why it refuses, so the question has to hold for every reason; and for a page
 * that starts again in another language as well as for a window that closes.
 */
const UNSAVED_WORK: Record<Locale, CloseQuestion> = {
  es: {
    message: 'Parte de tu trabajo aún no está guardada',
    detail:
      'Si sales ahora, se detienen las subidas y exportaciones, y se pierden las grabaciones y los chats sin terminar.',
    buttons: ['Quedarme', 'Salir de todos modos'],
  },
  en: {
    message: "Some of your work isn't saved yet",
    detail:
      'If you leave now, uploads and exports stop, and unfinished recordings and chats are lost.',
    buttons: ['Stay', 'Leave anyway'],
  },
  fr: {
    message: 'Une partie de votre travail n’est pas encore enregistrée',
    detail:
      'Si vous quittez maintenant, les envois et les exports s’arrêtent, et les enregistrements et les chats inachevés sont perdus.',
    buttons: ['Rester', 'Quitter quand même'],
  },
  it: {
    message: 'Una parte del tuo lavoro non è ancora salvata',
    detail:
      'Se esci ora, caricamenti ed esportazioni si interrompono, e le registrazioni e le chat non concluse vanno perse.',
    buttons: ['Resta', 'Esci comunque'],
  },
  pt: {
    message: 'Parte do seu trabalho ainda não foi salva',
    detail:
      'Se você sair agora, os envios e as exportações param, e as gravações e os chats não concluídos se perdem.',
    buttons: ['Ficar', 'Sair mesmo assim'],
  },
}

const STAY = 0
const LEAVE_ANYWAY = 1

/** The page refuses to be unloaded while it holds changes that the service doesn't have yet. */
export const askBeforeClosingOverUnsavedWork = (
  { application, dialogs }: Pick<DesktopPlatform, 'application' | 'dialogs'>,
  window: DesktopWindow,
): void => {
  window.onUnloadRefused(async () => {
    const choice = await dialogs.ask(window.contents, {
      kind: 'warning',
      ...UNSAVED_WORK[spokenLanguageOf(application.locale)],
      defaultIndex: STAY,
      cancelIndex: STAY,
    })
    return choice === LEAVE_ANYWAY
  })
}
