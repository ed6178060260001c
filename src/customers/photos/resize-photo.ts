import { CustomerPhotoError } from './photo-errors';

const customerPhotoMaxEdge = 640;
const customerPhotoJpegQuality = 0.8;

/** A small JPEG of the picked image; a small image is never made larger. */
export async function resizeCustomerPhoto(file: Blob): Promise<Blob> {
  const url = URL.createObjectURL(file);
  try {
    const image = new Image();
    image.src = url;
    await image.decode();
    return await encodeJpeg(drawScaled(image));
  } catch {
    throw new CustomerPhotoError('invalid');
  } finally {
    URL.revokeObjectURL(url);
  }
}

function drawScaled(image: HTMLImageElement): HTMLCanvasElement {
  const { naturalWidth, naturalHeight } = image;
  const scale = Math.min(1, customerPhotoMaxEdge / Math.max(naturalWidth, naturalHeight));
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(naturalWidth * scale));
  canvas.height = Math.max(1, Math.round(naturalHeight * scale));
  const surface = canvas.getContext('2d');
  if (surface === null) throw new Error('This device draws no images.');
  surface.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas;
}

function encodeJpeg(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) => {
    const take = (image: Blob | null) => (image ? resolve(image) : reject(new Error('No image came out.')));
    canvas.toBlob(take, 'image/jpeg', customerPhotoJpegQuality);
  });
}
