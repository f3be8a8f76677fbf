import { statfs } from 'node:fs/promises'

import type { Locale } from '@kavrix/desktop-bridge'
import type { DesktopPlatform } from '@kavrix/desktop-shell'

import { spokenLanguageOf } from './spoken-language.ts'

/** Several times what the window needs to open the storage of its page. */
const LEAST_FREE_BYTES = 2 * 1024 ** 2

type FullDiskTexts = {
  message: string
  loss: string
  remedy: string
  buttons: readonly [string, string]
}

export const FULL_DISK: Record<Locale, FullDiskTexts> = {
  es: {
    message: 'Tu disco está lleno',
    loss: 'Sin espacio libre, Kavrix perdería tu sesión y tus ajustes.',
    remedy: 'Libera algo de espacio y vuelve a intentarlo.',
    buttons: ['Reintentar', 'Salir'],
  },
  en: {
    message: 'Your disk is full',
    loss: 'Without free space, Kavrix would lose your session and settings.',
    remedy: 'Free up some space, then try again.',
    buttons: ['Try again', 'Quit'],
  },
  fr: {
    message: 'Votre disque est plein',
    loss: 'Sans espace libre, Kavrix perdrait votre session et vos réglages.',
    remedy: 'Libérez de l’espace, puis réessayez.',
    buttons: ['Réessayer', 'Quitter'],
  },
  it: {
    message: 'Il tuo disco è pieno',
    loss: 'Senza spazio libero, Kavrix perderebbe la tua sessione e le tue impostazioni.',
    remedy: 'Libera un po’ di spazio, poi riprova.',
    buttons: ['Riprova', 'Esci'],
  },
  pt: {
    message: 'Seu disco está cheio',
    loss: 'Sem espaço livre, o Kavrix perderia sua sessão e suas configurações.',
    remedy: 'Libere espaço e tente de novo.',
    buttons: ['Tentar de novo', 'Sair'],
  },
}

/** The system and the media tools say it in the same words. */
export const isDiskFull = (reason: unknown): boolean =>
  /no space left on device|disk quota exceeded/i.test(String(reason))

const TRY_AGAIN = 0
const QUIT = 1

const freeBytesOf = async (folder: string): Promise<number> => {
  try {
    const { bavail, bsize } = await statfs(folder)
    return bavail * bsize
  } catch {
    // Not every file system tells.
    return Infinity
  }
}

/**
 * On a full disk, the window would replace the page's storage, which it cannot open, by an empty one.
 * False when the person gives up.
 */
export const ensureDiskSpace = async (
  { application, dialogs }: Pick<DesktopPlatform, 'application' | 'dialogs'>,
  readFreeBytes = freeBytesOf,
): Promise<boolean> => {
  while ((await readFreeBytes(application.pathOf('user-data'))) < LEAST_FREE_BYTES) {
    const { message, loss, remedy, buttons } = FULL_DISK[spokenLanguageOf(application.locale)]
    const choice = await dialogs.ask(undefined, {
      kind: 'warning',
      message,
      detail: `${loss} ${remedy}`,
      buttons,
      defaultIndex: TRY_AGAIN,
      cancelIndex: QUIT,
    })
    if (choice === QUIT) return false
  }
  return true
}
