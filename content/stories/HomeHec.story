== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Hec: [e=neutral]Good evening. ...Knight to... Good evening. @HecG
== LongTimeNoSee
Hec: [e=shy]I made a move while you were away. I took it back. It's been busy. @HecL
== Settled
Hec: [e=neutral]A flat table. That's all I ever ask. @HecS
== Tap1
Hec: [e=neutral]It is my move. It has been my move since March. @Hec1
== Tap2
Hec: [e=worried]Hubert put a cheese on e5. I haven't found an answer to it. @Hec2
== Tap3
Hec: [e=surprised]Supper? It was soup? It was yesterday? @Hec3
== TapFriend
Hec: [e=shy]I think faster when you sit there. I used nine minutes less. @HecF
== Wait1
Hec: [e=closed]Don't go. I'm about to... No. Don't go, though. @HecW
== Late
Hec: [e=closed]He has moved. ...No. It was the moth. Still. Good move. @HecN
== Winter
Hec: [e=neutral]The post is late in snow. So I may think longer. @HecI
== Birthday
Hec: [e=smile]I left you a move. It is free. It took me a week. @HecB
== Inbox
Hec: [e=shy]You have letters. Mine isn't there. I'm still thinking. @HecM
