// For tests.

/** As large as a phone's camera takes it, so that making it small takes a while. */
export async function pickPhoto(): Promise<void> {
  const canvas = new OffscreenCanvas(4_000, 3_000);
  canvas.getContext('2d')?.fillRect(0, 0, 2_000, 3_000);
  const files = new DataTransfer();
  files.items.add(new File([await canvas.convertToBlob()], 'photo.png', { type: 'image/png' }));
  const chooser = document.querySelector<HTMLInputElement>('input[type="file"]');
  if (chooser === null) throw new Error('There is no file chooser.');
  chooser.files = files.files;
  chooser.dispatchEvent(new Event('change', { bubbles: true }));
}
