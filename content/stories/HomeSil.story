== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Sil: [e=neutral]Good evening. I was on the roof last night. Was it nice? @SilG
== LongTimeNoSee
Sil: [e=smile]I dreamed you came back. I swept for it. Apparently I swept. @SilL
== Settled
Sil: [e=neutral]I know this room. I have never been awake in it. @SilS
== Tap1
Sil: [e=closed]Seven. ...Sorry. Somebody asked me something on Tuesday. @Sil1
== Tap2
Sil: [e=worried]There is mud on my slippers. It isn't ours. @Sil2
== Tap3
Sil: [e=neutral]I tie a string to the bed. In the morning it has a bow. @Sil3
== TapFriend
Sil: [e=shy]They say I walk to your door and then go back to bed. Good. @SilF
== Wait1
Sil: [e=closed]I'm awake. This is what it looks like. @SilW
== Late
Sil: [e=closed]I'm asleep. You can ask me things. @SilN
== Winter
Sil: [e=neutral]There was snow in my slippers. I had a nice walk, then. @SilI
== Birthday
Sil: [e=smile]I wrapped this last night. I don't know what it is. @SilB
== Inbox
Sil: [e=think]You have letters. I may have posted one asleep. What does it say? @SilM
