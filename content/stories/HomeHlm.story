== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Hlm: [e=smile]Good evening. Sorry. I was in your doorway. I usually am. @HlmG
== LongTimeNoSee
Hlm: [e=smile]I wrote to you. Then I gave it to the roses to read first. @HlmL
== Settled
Hlm: [e=neutral]A nice low ceiling. We've nodded to each other. @HlmS
== Tap1
Hlm: [e=closed]Shh. She's only just closed. @Hlm1
== Tap2
Hlm: [e=worried]I cut one this morning. I said sorry before, during and after. @Hlm2
== Tap3
Hlm: [e=surprised]Was that your foot? Was that your other foot? @Hlm3
== TapFriend
Hlm: [e=shy]One of them turned towards you. They don't do that for me. @HlmF
== Wait1
Hlm: [e=neutral]I can stand here. I make decent shade. @HlmW
== Late
Hlm: [e=smile]The roses are asleep. Sorry. I shouldn't whisper at you. @HlmN
== Winter
Hlm: [e=worried]I wrapped them all. I had no blanket left. I'm fine. @HlmI
== Birthday
Hlm: [e=shy]One bloomed. In this season. It must have known. Sorry. @HlmB
== Inbox
Hlm: [e=worried]You have letters. Sorry. I watered one. It looked thirsty. @HlmM
