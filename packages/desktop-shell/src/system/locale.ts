/** The language tag of the environment's locale: "pt_BR.UTF-8" gives "pt-BR". */
export const localeOf = (environment: NodeJS.ProcessEnv): string => {
  const { LC_ALL, LC_MESSAGES, LANG } = environment
  const tag = (LC_ALL || LC_MESSAGES || LANG || '').replace(/[.@].*$/s, '').replaceAll('_', '-')
  return /^[a-z]{2,3}(-|$)/i.test(tag) ? tag : 'en-US'
}
