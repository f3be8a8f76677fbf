/*
 * Builds the warnings that tell a person which files were left out, in the language that matches
 * the locale. The two exported functions only choose the texts; noticeOf lays them out, so both
 * notices list names first and advice after a blank line.
 */
import { basename } from 'node:path'

import type { Locale } from '@kavrix/desktop-bridge'
import type { Question } from '@kavrix/desktop-shell'

import { FULL_DISK } from '../disk-space.ts'
import { spokenLanguageOf } from '../spoken-language.ts'

const MOST_NAMES = 10

/**
 * Being a Record over Locale, this stops compiling when a locale lacks its texts. The order in the
 * tuple matters: fullDiskNotice takes the button from index 2.
 */
const TEXTS: Record<Locale, readonly [message: string, advice: string, button: string]> = {
  en: [
    "Some files couldn't be added",
    'They may be damaged or incomplete. Check that they play, then add them again.',
    'OK',
  ],
  es: [
    'No se han podido añadir algunos archivos',
    'Puede que estén dañados o incompletos. Comprueba que se reproducen y vuelve a añadirlos.',
    'Aceptar',
  ],
  fr: [
    'Certains fichiers n’ont pas pu être ajoutés',
    'Ils sont peut-être endommagés ou incomplets. Vérifiez qu’ils se lisent, puis ajoutez-les à nouveau.',
    'OK',
  ],
  it: [
    'Non è stato possibile aggiungere alcuni file',
    'Potrebbero essere danneggiati o incompleti. Controlla che si aprano, poi aggiungili di nuovo.',
    'OK',
  ],
  pt: [
    'Não foi possível adicionar alguns arquivos',
    'Eles podem estar danificados ou incompletos. Confira se abrem e adicione-os de novo.',
    'OK',
  ],
}

const noticeOf = (
  message: string,
  advice: string,
  paths: readonly string[],
  button: string,
): Question => {
  // Twelve paths give ten names and a last line "+ 2", which keeps the dialog short.
  const names = paths.slice(0, MOST_NAMES).map((path) => basename(path))
  if (paths.length > MOST_NAMES) names.push(`+ ${paths.length - MOST_NAMES}`)
  // Without paths the joined names are empty and filtered out, so the detail is the advice alone,
  // with no blank lines before it.
  const detail = [names.join('\n'), advice].filter(Boolean).join('\n\n')
  return { kind: 'warning', message, detail, buttons: [button], defaultIndex: 0, cancelIndex: 0 }
}

export const unreadableFilesNotice = (paths: readonly string[], locale: string): Question => {
  const [message, advice, button] = TEXTS[spokenLanguageOf(locale)]
  return noticeOf(message, advice, paths, button)
}

/** For files that had no room, and not for those of a link, which have no name yet. */
export const fullDiskNotice = (paths: readonly string[], locale: string): Question => {
  const language = spokenLanguageOf(locale)
  const { message, remedy } = FULL_DISK[language]
  return noticeOf(message, remedy, paths, TEXTS[language][2])
}
