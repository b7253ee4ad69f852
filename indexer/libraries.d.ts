// What two libraries leave out of their types.

interface EmscriptenModule {
  wasmBinary?: Uint8Array
  /**
   * Emscripten replaces this view when the memory grows, so one kept from before may be stale.
   */
  HEAPU8: Uint8Array
}

/**
 * With a top-level import or export here, this would extend the module's own types, and the
 * interface above would no longer be global.
 */
declare module 'tesseract-wasm' {
  export interface Word {
    text: string
    /** From 0 to 1. */
    confidence: number
  }
  export interface OCREngine {
    loadModel(data: Uint8Array): void
    loadImage(image: { data: Uint8ClampedArray; width: number; height: number }): void
    clearImage(): void
    getText(): string
    getTextBoxes(unit: 'word'): Word[]
  }
  export function createOCREngine(options: { wasmBinary: Uint8Array }): Promise<OCREngine>
  export function supportsFastBuild(): boolean
}
