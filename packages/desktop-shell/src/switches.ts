/** The value of `--NAME=VALUE` among a process's arguments. */
export const switchValue = (args: readonly string[], name: string): string | undefined => {
  const prefix = `--${name}=`
  return args.findLast((argument) => argument.startsWith(prefix))?.slice(prefix.length) || undefined
}
