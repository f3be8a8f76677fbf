/*
 * Turns the paths of files that could not be read into a warning question in the person's
 * language. The locale is first reduced to one of the languages in `TEXTS`; the base names of the
 * paths and the advice then form the detail. The question is only returned, so asking it is left
 * to the caller.
 */
import { basename } from 'node:path'

import type { Locale } from '@kavrix/desktop-bridge'
import type { Question } from '@kavrix/desktop-shell'

import { spokenLanguageOf } from '../spoken-language.ts'

const MOST_NAMES = 10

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

export const unreadableFilesNotice = (paths: readonly string[], locale: string): Question => {
  const [message, advice, button] = TEXTS[spokenLanguageOf(locale)]
  const names = paths.slice(0, MOST_NAMES).map((path) => basename(path))
  // Thirteen paths give ten names and a last line `+ 3`; exactly ten give no such line.
  if (paths.length > MOST_NAMES) names.push(`+ ${paths.length - MOST_NAMES}`)
  const detail = `${names.join('\n')}\n\n${advice}`
  // The single button has index 0, so accepting and dismissing count as the same answer.
  return { kind: 'warning', message, detail, buttons: [button], defaultIndex: 0, cancelIndex: 0 }
}
