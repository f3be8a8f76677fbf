import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, resolve, sep } from 'node:path'

/**
 * Refuses an import that closes a circle between neighbours of the page: folders that need each
 * other although no two of their files do. Tests and their helpers may reach anywhere.
 */

const PAGE = resolve(import.meta.dirname, '../../app/renderer')
const IMPORT = /\b(?:from|import)\s*\(?\s*'(\.[^']+)'/g

/** For each folder, which of its entries import which others. */
type Page = Map<string, Map<string, Set<string>>>

const isForTests = (path: string): boolean => /\.test\.tsx?$|[\\/]testing[\\/]/.test(path)

/** The folder in which the ways to two files part, and the entries through which they go on. */
function partingOf(file: string, target: string) {
  const from = relative(PAGE, file).split(sep)
  const to = relative(PAGE, target).split(sep)
  const shared = from.findIndex((part, index) => part !== to[index])
  return { folder: from.slice(0, shared).join('/'), from: from[shared]!, to: to[shared]! }
}

function readPage(): Page {
  const page: Page = new Map()
  for (const name of readdirSync(PAGE, { recursive: true, encoding: 'utf8' })) {
    if (!/\.tsx?$/.test(name) || isForTests(name)) continue
    const file = join(PAGE, name)
    for (const [, specifier] of readFileSync(file, 'utf8').matchAll(IMPORT)) {
      const target = targetOf(file, specifier!)
      if (!target) continue
      const { folder, from, to } = partingOf(file, target)
      const entries = page.get(folder) ?? new Map<string, Set<string>>()
      page.set(folder, entries.set(from, (entries.get(from) ?? new Set()).add(to)))
    }
  }
  return page
}

function targetOf(file: string, specifier: string): string | undefined {
  const target = resolve(dirname(file), specifier)
  const isInPage = target.startsWith(PAGE + sep) && !isForTests(target)
  return isInPage && target !== file && existsSync(target) ? target : undefined
}

function leadsTo(entries: Map<string, Set<string>>, from: string, to: string): boolean {
  const seen = new Set([from])
  for (const entry of seen) for (const next of entries.get(entry) ?? []) seen.add(next)
  return seen.has(to)
}

let page: Page | undefined

export default {
  meta: { name: 'kavrix' },
  rules: {
    'no-folder-circle': {
      create: (context: { filename: string; report: (finding: object) => void }) => {
        const isChecked = context.filename.startsWith(PAGE + sep) && !isForTests(context.filename)
        const check = (node: { source: { value: string } | null }) => {
          const specifier = node.source?.value
          const target = specifier?.startsWith('.') && targetOf(context.filename, specifier)
          if (!target) return
          page ??= readPage()
          const { folder, from, to } = partingOf(context.filename, target)
          if (!leadsTo(page.get(folder)!, to, from)) return
          const message = `${folder}/${from} and ${folder}/${to} need each other: a piece stands in the wrong folder`
          context.report({ node, message })
        }
        return isChecked
          ? { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check }
          : {}
      },
    },
  },
}
