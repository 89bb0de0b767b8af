== Start
-> Lin
== Lin
> ACTOR Lin EXPRESSION=neutral
Lin: You're hungry. I cook. @cs00
Lin: Yes. You. @cs01
Lin: [e=smile]Hold the pot. @cs02
== Wes
> ACTOR Wes EXPRESSION=neutral
Wes: I look after the lamps, one for everybody. Four hundred and six are home, five are here. @cs03
Wes: And you. Four hundred and twelve. The number hasn't been right since spring. @cs04
Wes: [e=smile]I can hold your lantern, if you like. @cs05
== Qui
> ACTOR Qui EXPRESSION=smug
Qui: “Nobody is expecting me,” said the stranger, and sat down beside the one person who writes things down. @cs06
Qui: You didn't say it, you looked it, so I have tidied it up a little. @cs07
Qui: [e=smile]Sit on my left, where the light is. I still need a chapter thirteen. @cs08
== Cas
> ACTOR Cas EXPRESSION=surprised
> WAIT 0.3
Cas: You looked at me. @cs09
Cas: [e=neutral]I'm marked absent. Half a seat. @cs10
Cas: [e=smile]The cat is in already. @cs11
