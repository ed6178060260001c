/** What is fixed when the app is built; `.env.example` explains each value. */
export const buildSettings = {
  get apiBaseUrl(): string | undefined {
    return import.meta.env.VITE_API_BASE_URL;
  },
  get liveUpdateOrigin(): string | undefined {
    return import.meta.env.VITE_LIVE_UPDATE_ORIGIN;
  },
  get packageOrigin(): string | undefined {
    return import.meta.env.VITE_PACKAGE_ORIGIN;
  },
  get modelHub(): string | undefined {
    return import.meta.env.VITE_MODEL_HUB;
  },
};
