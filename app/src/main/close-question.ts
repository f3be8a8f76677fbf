import type { Locale } from '@kavrix/desktop-bridge'
import type { DesktopPlatform, DesktopWindow } from '@kavrix/desktop-shell'

import { spokenLanguageOf } from './spoken-language.ts'

type CloseQuestion = { message: string; detail: string; buttons: readonly [string, string] }

/** The page cannot tell why it refuses, so the question has to hold for every reason. */
const UNSAVED_WORK: Record<Locale, CloseQuestion> = {
  es: {
    message: 'Parte de tu trabajo aún no está guardada',
    detail:
      'Si cierras Kavrix ahora, se detienen las subidas y exportaciones, y se pierden las grabaciones y los chats sin terminar.',
    buttons: ['No cerrar', 'Cerrar igualmente'],
  },
  en: {
    message: "Some of your work isn't saved yet",
    detail:
      'If you close Kavrix now, uploads and exports stop, and unfinished recordings and chats are lost.',
    buttons: ['Keep open', 'Close anyway'],
  },
  fr: {
    message: "Une partie de votre travail n'est pas encore enregistrée",
    detail:
      "Si vous fermez Kavrix maintenant, les envois et les exports s'arrêtent, et les enregistrements et les chats inachevés sont perdus.",
    buttons: ['Ne pas fermer', 'Fermer quand même'],
  },
  it: {
    message: 'Una parte del tuo lavoro non è ancora salvata',
    detail:
      'Se chiudi Kavrix ora, caricamenti ed esportazioni si interrompono, e le registrazioni e le chat non concluse vanno perse.',
    buttons: ['Non chiudere', 'Chiudi comunque'],
  },
  pt: {
    message: 'Parte do seu trabalho ainda não foi salva',
    detail:
      'Se você fechar o Kavrix agora, os envios e as exportações param, e as gravações e os chats não concluídos se perdem.',
    buttons: ['Manter aberto', 'Fechar mesmo assim'],
  },
}

const KEEP_OPEN = 0
const CLOSE_ANYWAY = 1

/** The page refuses to be unloaded while it holds changes that the service doesn't have yet. */
export const askBeforeClosingOverUnsavedWork = (
  { application, dialogs }: Pick<DesktopPlatform, 'application' | 'dialogs'>,
  window: DesktopWindow,
): void => {
  window.onUnloadRefused(async () => {
    const choice = await dialogs.ask(window.contents, {
      kind: 'warning',
      ...UNSAVED_WORK[spokenLanguageOf(application.locale)],
      defaultIndex: KEEP_OPEN,
      cancelIndex: KEEP_OPEN,
    })
    return choice === CLOSE_ANYWAY
  })
}
