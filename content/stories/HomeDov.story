== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Dov: [e=smile]There you are. Neck's cold. Wait. @DovG
== LongTimeNoSee
Dov: [e=smile]I carried your trunk up again. It had no reason to be down there. @DovL
== Settled
Dov: [e=neutral]Draught under the door. I've brought wool. @DovS
== Tap1
Dov: [e=neutral]The founder's statue took three metres. He looks better. @Dov1
== Tap2
Dov: [e=worried]Percival wants them off. He said it with his scarf on. @Dov2
== Tap3
Dov: [e=neutral]Jars? Give me. There. @Dov3
== TapFriend
Dov: [e=shy]I dropped a stitch in yours. I left it. So I know which one it is. @DovF
== Wait1
Dov: [e=closed]Twenty more rows. Stay if you like. It's warm on this side. @DovW
== Late
Dov: [e=neutral]Still up? Then hold this wool. Both hands. @DovN
== Winter
Dov: [e=worried]The statues have scarves. You don't. Come here. @DovI
== Birthday
Dov: [e=smile]It's a scarf. It's always a scarf. This one's long. @DovB
== Inbox
Dov: [e=smile]You have letters. I moved them to the stove. They looked cold. @DovM
