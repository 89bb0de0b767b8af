== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Yan: [e=closed]Good evening. You're due back... oh. You are back. @YanG
== LongTimeNoSee
Yan: [e=smile]You're overdue. I have waived it. @YanL
== Settled
Yan: [e=neutral]Warm, dim, flat surfaces. I approve of this room. @YanS
== Tap1
Yan: [e=closed]I'm not asleep. I'm shelved. @Yan1
== Tap2
Yan: [e=neutral]Somebody borrowed me until Thursday. I was returned with a stain. @Yan2
== Tap3
Yan: [e=worried]Hold still, please. ...There. Now you have a date. @Yan3
== TapFriend
Yan: [e=shy]I never lend out my pillow. You may have it until Friday. @YanF
== Wait1
Yan: [e=closed]Silence. Beautifully kept, thank you. @YanW
== Late
Yan: [e=closed]The library is closed. I'm only... resting it. @YanN
== Winter
Yan: [e=closed]Winter loans are longer. So are winter naps. @YanI
== Birthday
Yan: [e=smile]I've stamped you. “Renewed for one year.” @YanB
== Inbox
Yan: [e=neutral]You have letters. I stamped them. They're due on Friday. @YanM
