/** As much of it as is used here: the types of Node leave it out. */
declare namespace WebAssembly {
  type Module = object
  type Memory = { readonly buffer: ArrayBuffer; grow: (pages: number) => number }
  const Module: new (bytes: Uint8Array<ArrayBuffer>) => Module
  const Instance: new (program: Module) => { readonly exports: unknown }
}
