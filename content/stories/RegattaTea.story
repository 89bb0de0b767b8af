== Start
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND harbour in 1
> UILAYER Fog
Fog. Somewhere in it, a spoon goes round in a cup. @rt01
> ACTOR Tob POS=Left EXPRESSION=smile
Tob: Good evening. You smell of patience, and a little of duck. @rt02
Tobin's boat has a stove, a shelf and eleven tins. It has no oars. @rt03
Tob: I gave them to somebody who was in a hurry. @rt04
> ACTOR Gar POS=Right EXPRESSION=surprised
Gar: Who's in a hurry? Here? @rt05
Tob: [e=think]There was no time to ask. @rt06
Gar: [e=worried]Stopping's against the rules. @rt07
Tob: We are not stopping. We are sipping, and the lake is carrying us. @rt08
* The tea for waiting @rt09
    It tastes of platform benches and warm pockets. @rt10
    Gar: [e=smile]Had worse. On land. @rt11
* The tea for arriving @rt12
    Tob: [e=surprised]Nobody has ever asked for that one here. The lid is stuck. @rt13
    Everybody pulls. The tin opens. It is empty, and smells of a kitchen at home. @rt14
Gar: [e=neutral]Never liked fog. Better with people. @rt15
> WAIT 1
Tob: [e=smile]Then we stay beside you until it lifts. @rt16
It lifts at four. Nobody mentions it until five. @rt17
