== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Bry: [e=neutral]Good evening. Please stand a little to the left. Thank you. @BryG
== LongTimeNoSee
Bry: [e=smile]I photographed your chair every night. It was empty. I signed them. @BryL
== Settled
Bry: [e=neutral]Good light. Nobody in it but you. One can't have everything. @BryS
== Tap1
Bry: [e=closed]Hush. This corridor is nearly here. @Bry1
== Tap2
Bry: [e=neutral]Picture three hundred and one. Corridor, empty. It moved, though. @Bry2
== Tap3
Bry: [e=smug]That was the shutter. Ghosts are louder. @Bry3
== TapFriend
Bry: [e=shy]You blink at the wrong moment. I have kept all of them. @BryF
== Wait1
Bry: [e=neutral]Don't move. I am not photographing you. It's behind you. @BryW
== Late
Bry: [e=neutral]Best hour for ghosts. So far, mostly curtains. @BryN
== Winter
Bry: [e=smile]Breath shows in winter. I have photographed yours. @BryI
== Birthday
Bry: [e=smile]Stand there. This one goes on the wall. Don't blink. @BryB
== Inbox
Bry: [e=neutral]You have letters. I photographed them. They hardly moved. @BryM
