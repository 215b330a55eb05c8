#!/usr/bin/env bash
# Writes every sound and all music into assets/rudivirod/Audio and assets/common/Audio. Needs sox. Everything is in D major, so that whatever
# sounds together fits. Notes are counted in half tones from the A of 440 Hz: D is -7, 5 and 17.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
game=$here/../../assets/rudivirod/Audio
common=$here/../../assets/common/Audio
target=$game
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "$game" "$common"
export SOX_OPTS=-R # the same files from the same notes
rate=44100
sox -r $rate -c 1 -n -b 32 "$work/silence.wav" trim 0 0.02

# tone WAVE FREQUENCY SECONDS ATTACK: a tone that dies away like something struck
tone() { echo "|sox -r $rate -c 1 -n -b 32 -p synth $3 $1 $2 fade l $4 $3 $(awk "BEGIN { print $3 - $4 }")"; }

# hertz NOTE FACTOR: the frequency of a partial
hertz() { awk "BEGIN { print 440 * 2 ^ ($1 / 12) * $2 }"; }

# Instruments: NAME NOTE FILE. Wood has a bright, very short overtone, glass a long and slightly untuned one.
wood() {
    sox -m -v 0.50 "$(tone sine "$(hertz "$1" 1)" 0.9 0.003)" -v 0.11 "$(tone sine "$(hertz "$1" 4)" 0.22 0.002)" \
        -v 0.04 "$(tone sine "$(hertz "$1" 9.2)" 0.06 0.001)" "$2"
}
glass() {
    sox -m -v 0.42 "$(tone sine "$(hertz "$1" 1)" 2.4 0.004)" -v 0.12 "$(tone sine "$(hertz "$1" 2.003)" 1.6 0.004)" \
        -v 0.05 "$(tone sine "$(hertz "$1" 5.4)" 0.4 0.002)" "$2"
}
bass() {
    sox -m -v 0.50 "$(tone sine "$(hertz "$1" 1)" 1.6 0.02)" -v 0.10 "$(tone triangle "$(hertz "$1" 2)" 0.7 0.01)" "$2"
}
pad() { # a chord's note that swells and goes
    sox -m -v 0.25 "|sox -r $rate -c 1 -n -b 32 -p synth 3.6 sine $(hertz "$1" 1) fade h 0.9 3.6 1.8" \
        -v 0.12 "|sox -r $rate -c 1 -n -b 32 -p synth 3.6 sine $(hertz "$1" 1.003) fade h 1.2 3.6 1.6" "$2"
}
knock() { # a die on a wooden table: the note makes it larger or smaller
    sox -m -v 0.26 "$(tone sine "$(hertz "$1" 1)" 0.10 0.001)" -v 0.20 "$(tone sine "$(hertz "$1" 2.7)" 0.06 0.001)" \
        -v 0.75 "|sox -r $rate -c 1 -n -b 32 -p synth 0.05 whitenoise fade l 0.001 0.05 0.049 bandpass 3200 2200" "$2"
}
breath() { # air: higher notes hiss, lower ones blow
    sox -r $rate -c 1 -n -b 32 "$2" synth 0.4 pinknoise fade h 0.12 0.4 0.27 bandpass "$(hertz "$1" 1)" 1.2q gain 6
}

# sample INSTRUMENT NOTE: the file of a note, made once
sample() {
    local file=$work/$1_$2.wav
    [ -f "$file" ] || "$1" "$2" "$file"
    echo "$file"
}

# sound NAME PEAK INSTRUMENT:NOTE:START[:VOLUME]...: mixes notes; the loudest moment reaches PEAK decibels
sound() {
    local name=$1 peak=$2 part instrument note start volume inputs=()
    shift 2
    for part in "$@"; do
        IFS=: read -r instrument note start volume <<<"$part"
        inputs+=(-v "$(awk "BEGIN { print 0.3 * ${volume:-1} }")" "|sox $(sample "$instrument" "$note") -p pad $start")
    done
    sox -m -v 1 "$work/silence.wav" "${inputs[@]}" -b 32 "$work/mixed.wav"
    # Turned around, the silent tail is a silent head that can be cut.
    sox "$work/mixed.wav" -C 4 "$target/$name.ogg" reverse silence 1 0.01 0.05% fade t 0.02 reverse gain -n "$peak"
}

# voice NAME INSTRUMENT STEP RING NOTE...: one note every STEP samples, each ringing for RING steps, as a loop without a
# seam: notes are dealt out to RING lanes, and what rings beyond the end belongs to the beginning. A dot is a rest.
voice() {
    local name=$1 instrument=$2 step=$3 ring=$4 lane index cells lanes=()
    shift 4
    local notes=("$@")
    for ((lane = 0; lane < ring; lane++)); do
        cells=()
        for ((index = lane; index < ${#notes[@]}; index += ring)); do
            cells+=("$(cell "$instrument" "${notes[index]}" $((step * ring)))")
        done
        sox "${cells[@]}" "$work/straight.wav"
        if ((lane == 0)); then
            mv "$work/straight.wav" "$work/lane_0.wav"
        else
            sox "|sox $work/straight.wav -p trim -$((lane * step))s" \
                "|sox $work/straight.wav -p trim 0 -$((lane * step))s" "$work/lane_$lane.wav"
        fi
        lanes+=(-v 0.5 "$work/lane_$lane.wav")
    done
    sox -m "${lanes[@]}" -v 1 "$work/silence.wav" "$work/voice_$name.wav"
}

# cell INSTRUMENT NOTE SAMPLES: a note cut or lengthened to exactly that many samples
cell() {
    local file=$work/cell_$1_$2_$3.wav
    if [ ! -f "$file" ]; then
        if [ "$2" = . ]; then
            sox -r $rate -c 1 -n -b 32 "$file" trim 0 "$3s"
        else
            sox -V1 "$(sample "$1" "$2")" "$file" pad 0 "$3s" trim 0 "$3s" fade t 0 "$3s" 400s
        fi
    fi
    echo "$file"
}

# loop NAME PEAK VOICE: a voice as a sound that is repeated without a gap
loop() { sox "$work/voice_$3.wav" -C 4 "$target/$1.ogg" gain -n "$2"; }

# --- what all games have
target=$common
sound btn-click -12 wood:17:0 wood:5:0:0.4
sound coinsAdded -10 glass:24:0 glass:29:0.07
sound endgame-win -6 wood:5:0 wood:9:0.1 wood:12:0.2 glass:17:0.32 glass:21:0.44 glass:9:0.44:0.6 bass:-19:0.32
sound endgame-lose -10 wood:2:0 wood:-3:0.2 glass:-7:0.42 bass:-31:0.42:0.7
sound increaseBet -9 wood:5:0 wood:9:0.06 wood:12:0.12 glass:17:0.18
sound final-countdown -10 wood:5:0 glass:17:0:0.3
sound game-duel -6 knock:-12:0 bass:-19:0 wood:5:0.02 glass:5:0.1:0.7 glass:12:0.16:0.8 glass:17:0.24
sound pass-turn -10 wood:12:0 wood:5:0.09
sound launchTip -9 glass:12:0 glass:17:0.08 glass:24:0.16
sound Chicken01 -10 wood:-2:0 wood:-7:0.12
sound creditsAdded -10 glass:21:0 glass:26:0.06 glass:29:0.12:0.6
sound pointsAdded -11 glass:17:0:0.7 glass:21:0.06:0.7 glass:24:0.12
sound kestrow-intro -6 bass:-31:0 glass:-7:0:0.6 glass:0:0.18:0.6 glass:5:0.36:0.7 glass:9:0.54:0.8 wood:5:0.72:0.5 \
    bass:-19:0.9 glass:12:0.9 glass:17:0.9 glass:21:1.05:0.6 glass:29:1.3:0.3
sound roulette-flipper-impact -14 wood:17:0:0.7 knock:12:0:0.5
voice reels wood 3528 4 5 12 9 14 7 12 9 16 5 14 7 12
loop wheelSlots -16 reels
sound stopSlot -9 knock:-7:0 wood:-7:0:0.6 wood:-12:0.12:0.5
sound winMiniSlots -7 glass:12:0 glass:17:0.07 glass:21:0.14 glass:24:0.21 glass:29:0.3:0.7 wood:17:0.3:0.4
target=$game

# --- interface
sound button_back -12 wood:12:0 wood:0:0:0.4
sound refused -10 wood:-12:0 wood:-12:0.11 knock:-7:0:0.3 knock:-7:0.11:0.3
sound panel_open -16 breath:17:0 wood:5:0.08:0.3 wood:12:0.14:0.3
sound panel_close -18 breath:5:0 wood:12:0.04:0.25 wood:5:0.1:0.25
sound message -10 glass:21:0 glass:24:0.09
voice coins glass 4410 8 24 29 26 31 24 33 29 31
loop coins_loop -14 coins
sound level_up -6 glass:5:0 glass:9:0.1 glass:12:0.2 glass:17:0.3 glass:21:0.42 glass:24:0.42:0.6 wood:5:0.42

sound welcome -9 glass:5:0:0.7 glass:12:0.14:0.7 glass:17:0.28
sound welcome_game -9 wood:5:0 wood:12:0.12 glass:17:0.24 glass:21:0.34:0.6
sound roll_up -14 wood:0:0:0.6 wood:5:0.05:0.7 wood:9:0.1:0.8 wood:12:0.15
sound roll_down -14 wood:12:0 wood:9:0.05:0.8 wood:5:0.1:0.7 wood:0:0.15:0.6
sound swish_short -15 breath:21:0
sound swish_long -14 breath:9:0 breath:17:0.12:0.8
sound sparkle_1 -13 glass:24:0:0.6 glass:29:0.05:0.7 glass:33:0.1
sound sparkle_2 -13 glass:21:0:0.6 glass:26:0.05:0.7 glass:31:0.1:0.8 glass:33:0.15

# --- prizes
sound quiz_success -8 glass:12:0 glass:17:0.1 glass:21:0.2 wood:17:0.2:0.5
sound quiz_failure -10 wood:0:0 wood:-3:0.14 wood:-7:0.28:0.8
sound points -9 wood:12:0 glass:17:0.06 glass:24:0.12:0.7
sound gift_landing -7 breath:5:0:0.6 knock:-12:0.2 wood:-7:0.2 glass:12:0.28:0.4
sound open_egg -8 knock:9:0 knock:5:0.07 knock:12:0.15 glass:17:0.22 glass:21:0.3 glass:24:0.38:0.7
sound golden -7 glass:5:0 glass:12:0.07 glass:17:0.14 glass:24:0.21 glass:29:0.28:0.7
sound candy -11 wood:9:0 wood:17:0.06 wood:21:0.12
for take in 1 2; do
    sound box_shake_$take -11 knock:$((take * 2)):0 knock:$((7 - take)):0.08 knock:$((take * 3)):0.16 knock:2:0.25:0.7
    sound box_jump_$take -10 wood:$((take * 4 - 7)):0 breath:$((take * 5)):0.02:0.5 knock:$((take * 2 - 12)):0.3
    sound fruit_bounce_$take -11 wood:$((take * 5 - 5)):0 wood:$((take * 5 + 2)):0.07:0.6
done

# --- dice
sound dice_roll -6 knock:5:0 knock:9:0.05:0.7 knock:2:0.11 knock:7:0.15:0.6 knock:12:0.2:0.8 knock:4:0.27 \
    knock:9:0.31:0.5 knock:2:0.38:0.9 knock:7:0.44:0.6 knock:0:0.53:0.8 knock:5:0.6:0.5 knock:-2:0.7:0.7
sound dice_land -7 knock:-7:0 knock:0:0.035:0.5 wood:-7:0:0.5 knock:-3:0.1:0.35

# --- pawns
hop=0
for note in 5 7 9 12 14 17; do
    hop=$((hop + 1))
    sound pawn_hop_$hop -12 wood:$note:0 knock:$((note - 12)):0:0.25
done
sound pawn_leave_home -9 wood:-7:0 wood:0:0.07 wood:5:0.14
sound pawn_leap -11 breath:12:0 wood:0:0.02:0.5 wood:5:0.07:0.5 wood:12:0.12:0.6
voice slide wood 3528 6 5 9 7 12 9 7
loop pawn_slide_loop -18 slide
sound pawn_jump -12 wood:5:0:0.6 wood:12:0.05
sound pawn_teleport_in -12 glass:17:0:0.5 glass:12:0.06:0.6 glass:9:0.12:0.7 glass:5:0.18
sound pawn_teleport_out -12 glass:5:0:0.5 glass:9:0.06:0.6 glass:12:0.12:0.7 glass:17:0.18
sound pawn_selected -12 wood:12:0 glass:17:0.03:0.5
sound kill -5 breath:24:0:0.5 glass:24:0.02:0.35 glass:17:0.05:0.35 knock:-19:0.12:1.6 wood:-19:0.12:1.6 \
    bass:-31:0.12:1.2
sound pawn_death -8 wood:0:0 wood:-3:0.1 wood:-7:0.2 wood:-12:0.32:0.9
sound bridge_made -9 wood:0:0 wood:5:0 wood:0:0.13 wood:5:0.13 knock:-7:0.13:0.5
sound bridge_broken -9 knock:-2:0 knock:5:0.04:0.6 wood:5:0.02 wood:0:0.14 wood:-7:0.26
sound safe_square -12 glass:12:0 glass:17:0.08
sound corridor -10 glass:5:0 glass:9:0.08 glass:12:0.16
sound pawn_goal -6 glass:5:0 glass:9:0.08 glass:12:0.16 glass:17:0.24 wood:5:0.24 glass:21:0.36:0.7 glass:24:0.44:0.6
sound enemy_goal -11 wood:0:0 wood:5:0.1 glass:9:0.2:0.5

# --- turn and end
sound turn_start -8 wood:12:0 glass:17:0.11 glass:5:0.11:0.4
sound victory -5 wood:5:0 wood:9:0.12 wood:12:0.24 glass:17:0.36 glass:9:0.36:0.7 bass:-19:0.36 wood:14:0.66 \
    glass:14:0.66:0.6 wood:16:0.84 glass:16:0.84:0.6 glass:17:1.02 glass:21:1.02:0.8 glass:12:1.02:0.8 bass:-31:1.02 \
    bass:-19:1.02 glass:24:1.2:0.5 glass:29:1.32:0.4
sound defeat -9 wood:0:0 wood:-3:0.22 wood:-5:0.44 glass:-7:0.7 glass:-3:0.7:0.6 bass:-31:0.7:0.8

voice clock wood 22050 1 12 7
loop time_running -14 clock

# --- music
# music NAME PEAK SAMPLES VOICE:VOLUME...: plays the loop twice in a small room and keeps the second round, which begins
# with the echo of the first
music() {
    local name=$1 peak=$2 length=$3 part inputs=()
    shift 3
    for part in "$@"; do inputs+=(-v "${part#*:}" "$work/voice_${part%:*}.wav"); done
    sox -m "${inputs[@]}" -c 2 -b 32 "$work/mixed.wav"
    sox "$work/mixed.wav" -C 3 "$target/$name.ogg" repeat 1 lowpass 7000 reverb 32 60 70 80 \
        trim "${length}s" "${length}s" gain -n "$peak"
}

# Each chord as a run of eighths, as the same with rests, its bass note and the two notes that lie under it.
declare -A run=([D]="-7 0 5 9 12 9 5 0" [Bm]="-10 -3 2 5 9 5 2 -3" [G]="-14 -7 -2 2 5 2 -2 -7" [A]="-12 -5 0 4 7 4 0 -5"
    [Fm]="-15 -8 -3 0 4 0 -3 -8" [Em]="-17 -10 -5 -2 2 -2 -5 -10")
declare -A step=([D]="-7 . 5 0 . 9 5 ." [Bm]="-10 . 2 -3 . 5 2 ." [G]="-14 . -2 -7 . 2 -2 ." [A]="-12 . 0 -5 . 4 0 ."
    [Em]="-17 . -5 -10 . -2 -5 .")
declare -A root=([D]=-19 [Bm]=-22 [G]=-26 [A]=-24 [Fm]=-27 [Em]=-29)
declare -A third=([D]=-3 [Bm]=-7 [G]=-10 [A]=-8 [Fm]=-12 [Em]=-14)
declare -A fifth=([D]=0 [Bm]=-3 [G]=-7 [A]=-5 [Fm]=-8 [Em]=-10)

# accompany FIGURE EIGHTH CHORD...: the voices "figure", "bass", "third" and "fifth" for one chord a bar
accompany() {
    local -n figure=$1
    local eighth=$2 chord runs=() roots=() thirds=() fifths=()
    shift 2
    for chord in "$@"; do
        runs+=(${figure[$chord]})
        roots+=("${root[$chord]}" .)
        thirds+=("${third[$chord]}")
        fifths+=("${fifth[$chord]}")
    done
    voice figure wood "$eighth" 2 "${runs[@]}"
    voice bass bass $((4 * eighth)) 2 "${roots[@]}"
    voice third pad $((8 * eighth)) 2 "${thirds[@]}"
    voice fifth pad $((8 * eighth)) 2 "${fifths[@]}"
}

# 90 beats a minute, a melody of quarters
eighth=14700
accompany run $eighth D Bm G A D Fm G A G A Fm Bm G A D D
voice melody glass $((2 * eighth)) 4 \
    9 . 12 . 14 . 12 9 14 . 17 . 16 . 12 . 9 . 12 . 12 . 16 12 14 . 10 14 12 . . 7 \
    17 . 14 . 16 . 19 . 16 . 12 9 14 . . . 17 14 10 14 12 . 7 . 9 . 5 . . . . .
music background -12 $((128 * eighth)) figure:0.20 bass:0.30 third:0.11 fifth:0.11 melody:0.30

# 100 beats a minute, lighter: it plays under a whole match
eighth=13230
accompany step $eighth D D G A Bm G A D Em A D Bm G A D D
voice melody wood $((2 * eighth)) 2 \
    5 . 9 12 . . 9 . 10 . 14 10 7 . . . 14 . 12 9 10 . 7 . 9 7 4 7 5 . . . \
    7 . 10 14 12 . 7 . 9 . 12 17 14 . . . 10 . 14 17 16 . 12 . 14 12 9 7 5 . . .
voice sparkle glass $((8 * eighth)) 1 . . . 19 . . . 17 . . . 21 . . . 24
music background-game -14 $((128 * eighth)) figure:0.24 bass:0.28 third:0.08 fifth:0.08 melody:0.26 sparkle:0.12

# 120 beats a minute: something turns and may win
eighth=11025
accompany step $eighth D A D A G A D A
voice melody wood $((2 * eighth)) 2 \
    5 9 12 9 4 7 12 7 5 9 12 17 16 12 7 4 10 14 17 14 12 16 19 16 17 12 9 5 4 7 12 16
music musicWheel -13 $((64 * eighth)) figure:0.26 bass:0.30 third:0.06 fifth:0.06 melody:0.24
