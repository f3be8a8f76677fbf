/** Addresses of what the page's build has produced. */
export type PageAssets = {
  entry: string
  modules: readonly string[]
  stylesheets: readonly string[]
  font?: string
}
