/*
 * Sets the lint rules and, through import patterns, keeps the layers of the code apart. The order
 * of the floors produces one override for each folder of the page, while the packages get theirs
 * written out. The patterns look at the import text, so they catch relative paths by their folder
 * names.
 */
import { defineConfig, type OxlintOverride } from 'oxlint'

/** The floors of the page, from the top: each imports only those after it. */
const FLOORS = [
  'boot',
  'routes',
  'collections',
  'home',
  'assistant',
  'clip-tools',
  'editor',
  'studio',
  'publishing',
  'account',
  'features',
  'shell',
  'foundation',
  'design-system',
]

/**
 * Makes an error of each import whose path matches the expression, in the given files only.
 */
const refusing = (files: string[], regex: string, message: string): OxlintOverride => ({
  files,
  rules: { 'no-restricted-imports': ['error', { patterns: [{ regex, message }] }] },
})

/**
 * For 'home' the floors above it give ^(\.\./)+(boot|routes|collections|src)/, so '../routes/x' is
 * refused and '../editor/x' passes. 'boot' has nothing above it and is refused 'src' alone. Moving
 * a name in FLOORS therefore changes what its neighbours may import.
 */
export default defineConfig({
  plugins: ['typescript', 'import', 'react', 'unicorn', 'promise'],
  jsPlugins: ['./scripts/lint/folder-circles.ts'],
  categories: { correctness: 'error', suspicious: 'warn' },
  rules: {
    'typescript/no-explicit-any': 'error',
    'typescript/no-non-null-assertion': 'off',
    'import/no-cycle': 'error',
    'import/no-unassigned-import': 'off',
    'react/react-in-jsx-scope': 'off',
    'no-console': 'off',
    'unicorn/no-array-sort': 'off',
    'unicorn/consistent-function-scoping': 'off',
    'promise/always-return': 'off',
    'unicorn/prefer-add-event-listener': 'off',
    'import/default': 'off',
    'unicorn/require-post-message-target-origin': 'off',
    'no-shadow': 'off',
    'no-await-in-loop': 'off',
  },
  ignorePatterns: ['**/dist/**', 'kavrix/**'],
  overrides: [
    { files: ['app/renderer/**'], rules: { 'kavrix/no-folder-circle': 'error' } },
    ...FLOORS.map((floor, index) =>
      refusing(
        [`app/renderer/${floor}/**`],
        String.raw`^(\.\./)+(${[...FLOORS.slice(0, index), 'src'].join('|')})/`,
        'Imports point downwards: see ARCHITECTURE.md',
      ),
    ),
    refusing(
      ['packages/**'],
      String.raw`^(\.\./)+(app|e2e|bench)/|^kavrix-desktop`,
      'No package imports the application',
    ),
    refusing(
      ['packages/engine/**'],
      String.raw`^(\.\./)+(app|e2e|bench)/|^(kavrix-desktop|react|@kavrix/project-import)`,
      'The engine knows no screen and no importer',
    ),
    refusing(
      ['packages/editor-document/**'],
      String.raw`^(\.\./)+(app|e2e|bench|engine)/|^(kavrix-desktop|react|@kavrix/(engine|project-import))`,
      'The document knows neither the page nor the engine',
    ),
  ],
})
