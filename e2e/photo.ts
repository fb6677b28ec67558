const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAFElEQVR4nGP8z8DAwMDAxMDAwMDAAAANHQEDasKb6QAAAABJRU5ErkJggg==',
  'base64',
);

/** A tiny image for `user.picksFiles`. */
export const photo = (name: string) => ({ name, mimeType: 'image/png', buffer: PNG });
