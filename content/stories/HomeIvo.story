== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ivo: [e=sad]Good evening. It was in D minor. @IvoG
== LongTimeNoSee
Ivo: [e=smile]I played for you every night. The rain was very moved. @IvoL
== Settled
Ivo: [e=neutral]I'll put a towel down. It usually follows me. @IvoS
== Tap1
Ivo: [e=worried]This one is cheerful. ...It was cheerful when I wrote it. @Ivo1
== Tap2
Ivo: [e=neutral]My fiddle has a crack. That's where the slow part comes out. @Ivo2
== Tap3
Ivo: [e=surprised]You smiled. On which note? @Ivo3
== TapFriend
Ivo: [e=shy]I have four bars that aren't sad. They're yours. @IvoF
== Wait1
Ivo: [e=closed]Listen. It's waiting for us to start. @IvoW
== Late
Ivo: [e=closed]This hour has no tune. I left a bar empty for it. @IvoN
== Winter
Ivo: [e=sad]Snow is rain with the sound off. I miss the sound. @IvoI
== Birthday
Ivo: [e=smile]I wrote you something cheerful. It lasts four seconds. @IvoB
== Inbox
Ivo: [e=sad]You have letters. I put a towel under them. They were dry. @IvoM
