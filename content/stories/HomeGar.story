== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Gar: [e=neutral]Evening. You came back dry. @GarG
== LongTimeNoSee
Gar: [e=smile]Kept the boat out. No reason. @GarL
== Settled
Gar: [e=neutral]No water. No rope. It's all right. @GarS
== Tap1
Gar: [e=neutral]Bowline. Sheet bend. Friend. @Gar1
== Tap2
Gar: [e=worried]Max sings. The boat goes in a circle. @Gar2
== Tap3
Gar: [e=surprised]You want to know about rope? @Gar3
== TapFriend
Gar: [e=shy]Made you one. It doesn't hold anything. It's just for you. @GarF
== Wait1
Gar: [e=closed]...Good talk. @GarW
== Late
Gar: [e=neutral]Rope's dry. Boats are in. You too, then. @GarN
== Winter
Gar: [e=neutral]Ice on the knots. Don't pull. Wait. @GarI
== Birthday
Gar: [e=shy]Tied you something. Don't open it. It is the thing. @GarB
== Inbox
Gar: [e=neutral]Letters for you. Tied them up. One pull opens it. @GarM
