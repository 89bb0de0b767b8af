// A sampler of all that a story can do. './run gallery Story' plays it.
== Start
: Preset Rehearsal
declare $SAVE_Rehearsals = 0
> BACKGROUND commonroom in 0.5
> SFX Fire LOOP IN=1.5 OUT=1
> BGM Home FADE=2 FADEOUT=1
> ACTOR Wes POS=Left EXPRESSION=smile
Wes: You brought a lantern. [e=laugh]Most bring a cat. @re01
if $SAVE_Rehearsals == 1
    Wes: [e=surprised]Wait. You were here once before. @re02
else if $SAVE_Rehearsals > 1
    Wes: This makes {$SAVE_Rehearsals + 1} evenings. I count lamps, so I count you, too. @re03
set $SAVE_Rehearsals = $SAVE_Rehearsals + 1
> SAVE_VARIABLES
* I brought both. @re04
    set $Cats = 1
    > SFX Open
    Wes: [e=surprised]Then hide it from Emil. @re05
* (if $SAVE_Rehearsals > 1) You know me by now. @re06
    set $Cats = 0
    -> Roof
* Only the lantern. @re07
    set $Cats = 0
    Wes: [e=smile]A beginner. We have blankets. @re08
The lamp flickers. Somebody is on the stairs. @re09
-> Roof
== Roof
> SCREEN SHAKE Small TIME=0.5
> WAIT 0.5
Emi (off): I heard “cat”. @re10
if $Cats > 0
    Wes: [e=worried]You heard “hat”. It is a very warm hat. @re11
else
    Wes: [e=neutral]Up here, nobody asks about cats. @re12
> CLEAR all 0.4
And FirstName was home. @re13
