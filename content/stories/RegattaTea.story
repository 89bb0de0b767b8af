== Start
> BGM Lake FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND fog in 1.5
> UILAYER Fog
Fog. Somewhere in it, a spoon goes round in a cup. @rt01
> SFX Coin
> WAIT 1.5
> ACTOR Tob POS=left-1 EXPRESSION=smile COLOR_MULTIPLY=#7f8f9c FADE_IN=1.5
> MOVE Tob Left 1.6 OutSine
> ACTOR Tob COLOR_MULTIPLY=CLEAR
Tob: Good evening. You smell of patience, and a little of duck. @rt02
> CLEAR all 0.4
> ACTOR TeaBoat AS=@FSTeaBoat POS=left-9@0.85 POS_Y=0.6
> MOVE TeaBoat center0@0.85 1.6 OutSine
Tobin's boat has a stove, a shelf and eleven tins. It has no oars. @rt03
> CLEAR TeaBoat 0.3
> ACTOR Tob POS=Left
Tob: I gave them to somebody who was in a hurry. @rt04
> SFX Oars
> ACTOR Gar POS=right9 EXPRESSION=surprised
> MOVE Gar Right 1.2 OutSine
Gar: Who's in a hurry? Here? @rt05
Tob: [e=think]There was no time to ask. @rt06
Gar: [e=worried]Stopping's against the rules. @rt07
> ACTOR Tob
> CAMERA Zoom=106% Dutch=2 TIME=1.4
> CAMERA Zoom=100% Dutch=0 TIME=1.2
Tob: We are not stopping. We are sipping, and the lake is carrying us. @rt08
* The tea for waiting @rt09
    It tastes of platform benches and warm pockets. @rt10
    Gar: [e=smile]Had worse. On land. @rt11
* The tea for arriving @rt12
    > OBJECT ShutTin POSITION=0,-6.1,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.2
    Tob: [e=surprised]Nobody has ever asked for that one here. The lid is stuck. @rt13
    > SFX Creak
    > SCREEN SHAKE Small TIME=0.4
    > SFX Open
    > OBJECT ShutTin DESTROY
    > OBJECT Tin POSITION=0,-6.1,0 LOCAL_SCALE=1.9,1.9,1
    Everybody pulls. The tin opens. It is empty, and smells of a kitchen at home. @rt14
    > OBJECT Tin FADE_OUT=0.3
> BGM OneSeat FADE=2 FADEOUT=1
> ACTOR Gar POS=closeup
Gar: [e=neutral]Never liked fog. Better with people. @rt15
> WAIT 1
> ACTOR Gar POS=Right
Tob: [e=smile]Then we stay beside you until it lifts. @rt16
> CLEAR all 0.5
> BACKGROUND lake crossfade 3
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> WAIT 0.5
It lifts at four. Nobody mentions it until five. @rt17
