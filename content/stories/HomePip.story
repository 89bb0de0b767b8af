== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Pip: [e=smug]I didn't come in through the window. The window's just open. @PipG
== LongTimeNoSee
Pip: [e=smile]I looked in every day. Your curtains missed you. They sagged. @PipL
== Settled
Pip: [e=neutral]Three windows. Two are honest. @PipS
== Tap1
Pip: [e=worried]Brown. With tassels. Who hurt you? @Pip1
== Tap2
Pip: [e=smug]The tea was already gone when I drank it. @Pip2
== Tap3
Pip: [e=neutral]Niklas oils my window. He thinks I don't know. @Pip3
== TapFriend
Pip: [e=shy]You can have my second-best window. The best one is mine. @PipF
== Wait1
Pip: [e=closed]Third chair tonight. This one fits. @PipW
== Late
Pip: [e=smug]I'm not up late. You're early. Nice latch, by the way. @PipN
== Winter
Pip: [e=worried]Somebody shuts all the windows in winter. Very rude. @PipI
== Birthday
Pip: [e=smile]I didn't steal it. I have a receipt. I didn't steal that. @PipB
== Inbox
Pip: [e=smug]You've got letters. I didn't read them. The top one's nice. @PipM
