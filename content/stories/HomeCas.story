== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Cas: [e=neutral]You said hello. To me. All right. @CasG
== LongTimeNoSee
Cas: [e=smile]I was here. The cat noticed you were not. @CasL
== Settled
Cas: [e=shy]I can sit here. I take up very little. @CasS
== Tap1
Cas: [e=neutral]The cat says yes. I say it more quietly. @Cas1
== Tap2
Cas: [e=smile]There was cake for four hundred and eleven. I had the other one. @Cas2
== Tap3
Cas: [e=surprised]You can see me? Please don't tell Percival. @Cas3
== TapFriend
Cas: [e=shy]You always look at the right chair. @CasF
== Wait1
Cas: [e=closed]I'm not waiting. I'm only still here. @CasW
== Late
Cas: [e=neutral]Everybody goes quiet now. I don't have to change. @CasN
== Winter
Cas: [e=shy]The cat sits where I am. It says it's the warm bit. @CasI
== Birthday
Cas: [e=smile]Absent people get seconds. This one's yours. @CasB
== Inbox
Cas: [e=shy]You have letters. The cat is lying on them. It said later. @CasM
