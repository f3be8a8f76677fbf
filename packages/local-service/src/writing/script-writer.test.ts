import { expect, test } from 'vitest'

import { createScriptWriter } from './script-writer.ts'

test.each(['en', 'es', 'fr', 'it', 'pt'])(
  'a script in "%s" has its topic, its length and other versions',
  (locale) => {
    const write = createScriptWriter()
    const textOf = (idea: string, targetWords = 110) =>
      write({ idea, locale, targetWords })
        .beats.map(({ text }) => text)
        .join(' ')
    for (const target of [60, 110, 140]) {
      expect(Math.abs(textOf('Green tea', target).split(' ').length - target)).toBeLessThan(15)
    }
    const versions = ['Green tea.', 'Green tea.\n\nFunnier', 'Green tea.\n\nFunnier'].map((idea) =>
      textOf(idea),
    )
    expect(new Set(versions).size).toBe(3)
    for (const text of versions) expect(text).toMatch(/^¿?Green tea(?!.*(Funnier|\*))/)
  },
)
