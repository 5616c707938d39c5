const { withAndroidManifest } = require('expo/config-plugins');

/** Android tells an app of no mail app unless its manifest asks for one. For iOS `app.json` says the same. */
module.exports = (config) =>
  withAndroidManifest(config, (android) => {
    const { manifest } = android.modResults;
    const intent = {
      action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
      data: [{ $: { 'android:scheme': 'mailto' } }],
    };
    manifest.queries = [...(manifest.queries ?? []), { intent: [intent] }];
    return android;
  });
