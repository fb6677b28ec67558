/** The band across the top and the bottom of a proposal's A4 pages, in PDF points. */
export const BAND_PDF_WIDTH_PT = 595;
export const BAND_PDF_HEIGHT_PT = 152;
export const BAND_ASPECT = BAND_PDF_WIDTH_PT / BAND_PDF_HEIGHT_PT;

/** The size of every uploaded band image, in pixels. */
export const BAND_EXPORT_WIDTH = 4 * BAND_PDF_WIDTH_PT;
export const BAND_EXPORT_HEIGHT = 4 * BAND_PDF_HEIGHT_PT;

export const BAND_SIZE_TEXT = `${BAND_EXPORT_WIDTH}×${BAND_EXPORT_HEIGHT}, ~${BAND_ASPECT.toFixed(2)}∶1`;

/** The largest centred rectangle of this aspect that fits into the image. */
export function computeCenterCoverCrop(width: number, height: number, aspect = BAND_ASPECT) {
  const centred = (outer: number, inner: number) => Math.max(0, Math.round((outer - inner) / 2));
  if (width / Math.max(1, height) > aspect) {
    const kept = Math.round(height * aspect);
    return { originX: centred(width, kept), originY: 0, width: Math.min(kept, width), height };
  }
  const kept = Math.round(width / aspect);
  return { originX: 0, originY: centred(height, kept), width, height: Math.min(kept, height) };
}
