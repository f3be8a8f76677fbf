export type DevelopmentSwitches = {
  /** The website as the person's own browser reaches it, to which no mapping applies. */
  webUrl: string | undefined
  codeHostUrl: string | undefined
  hostMappings: Record<string, string>
  trustedCertificateKeys: string[]
}

/**
 * A service on this computer gets its port at each start. `--host-mapping=HOST:PORT=ADDRESS:PORT`
 * leads the page there, `--trusted-certificate=KEY` makes the page trust its certificate, and
 * `--website=URL` names its website. `--code-host=URL` names where yt-dlp is installed from.
 */
export const developmentSwitchesOf = (args: readonly string[]): DevelopmentSwitches => {
  const valuesOf = (name: string): string[] => {
    const prefix = `--${name}=`
    return args
      .filter((argument) => argument.startsWith(prefix))
      .map((argument) => argument.slice(prefix.length))
  }
  const mappings = valuesOf('host-mapping').map((mapping): [string, string] => {
    const [from = '', to = ''] = mapping.split('=')
    return [from, to]
  })
  return {
    webUrl: valuesOf('website').at(-1),
    codeHostUrl: valuesOf('code-host').at(-1),
    hostMappings: Object.fromEntries(mappings),
    trustedCertificateKeys: valuesOf('trusted-certificate'),
  }
}
