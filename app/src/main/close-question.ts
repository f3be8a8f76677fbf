import type { DesktopPlatform, DesktopWindow } from '@kavrix/desktop-shell'

import { spokenLanguageOf } from './spoken-language.ts'

type CloseQuestion = { message: string; detail: string; buttons: readonly [string, string] }

const UPLOAD_STILL_RUNNING = {
  es: {
    message: 'Tu vídeo aún se está subiendo',
    detail: 'Si cierras Kavrix ahora, la subida se detiene.',
    buttons: ['Seguir subiendo', 'Cerrar igualmente'],
  },
  en: {
    message: 'Your video is still uploading',
    detail: 'If you close Kavrix now, the upload stops.',
    buttons: ['Keep uploading', 'Close anyway'],
  },
  fr: {
    message: "Ta vidéo est encore en cours d'envoi",
    detail: "Si tu fermes Kavrix maintenant, l'envoi s'arrête.",
    buttons: ["Continuer l'envoi", 'Fermer quand même'],
  },
  it: {
    message: 'Il tuo video si sta ancora caricando',
    detail: 'Se chiudi Kavrix ora, il caricamento si interrompe.',
    buttons: ['Continua il caricamento', 'Chiudi comunque'],
  },
  pt: {
    message: 'Seu vídeo ainda está sendo enviado',
    detail: 'Se você fechar o Kavrix agora, o envio para.',
    buttons: ['Continuar enviando', 'Fechar mesmo assim'],
  },
} as const satisfies Record<string, CloseQuestion>

const KEEP_OPEN = 0
const CLOSE_ANYWAY = 1

export const uploadStillRunningCopy = (locale: string): CloseQuestion =>
  UPLOAD_STILL_RUNNING[spokenLanguageOf(locale)]

/** The page refuses to be unloaded while it holds changes that the service doesn't have yet. */
export const askBeforeClosingDuringUpload = (
  { application, dialogs }: Pick<DesktopPlatform, 'application' | 'dialogs'>,
  window: DesktopWindow,
): void => {
  window.onUnloadRefused(async () => {
    const choice = await dialogs.ask(window.contents, {
      kind: 'warning',
      ...uploadStillRunningCopy(application.locale),
      defaultIndex: KEEP_OPEN,
      cancelIndex: KEEP_OPEN,
    })
    return choice === CLOSE_ANYWAY
  })
}
