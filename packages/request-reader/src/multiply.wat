;; A matrix times each of $count vectors, four rows and eight columns at a time. The matrix is larger than
;; what a processor has at hand, so each row serves all vectors.
;; Built with: npx -p wabt wat2wasm src/multiply.wat -o model/multiply.wasm
(module
  (memory (export "memory") 1)

  (func $sum (param $sums v128) (result i32)
    (i32.add
      (i32.add (i32x4.extract_lane 0 (local.get $sums)) (i32x4.extract_lane 1 (local.get $sums)))
      (i32.add (i32x4.extract_lane 2 (local.get $sums)) (i32x4.extract_lane 3 (local.get $sums)))))

  (func (export "multiply")
    (param $matrix i32) (param $inputs i32) (param $output i32)
    (param $rows i32) (param $columns i32) (param $count i32)
    (local $rows_end i32) (local $inputs_end i32) (local $input i32) (local $row_end i32)
    (local $first i32) (local $second i32) (local $third i32) (local $fourth i32)
    (local $out i32) (local $value v128)
    (local $sum1 v128) (local $sum2 v128) (local $sum3 v128) (local $sum4 v128)
    (local.set $rows_end (i32.add (local.get $output) (i32.shl (local.get $rows) (i32.const 2))))
    (local.set $inputs_end
      (i32.add (local.get $inputs) (i32.shl (i32.mul (local.get $count) (local.get $columns)) (i32.const 1))))
    (loop $rows_left
      (local.set $input (local.get $inputs))
      (local.set $out (local.get $output))
      (local.set $row_end (i32.add (local.get $matrix) (local.get $columns)))
      (loop $inputs_left
        (local.set $sum1 (v128.const i32x4 0 0 0 0))
        (local.set $sum2 (v128.const i32x4 0 0 0 0))
        (local.set $sum3 (v128.const i32x4 0 0 0 0))
        (local.set $sum4 (v128.const i32x4 0 0 0 0))
        (local.set $first (local.get $matrix))
        (local.set $second (i32.add (local.get $first) (local.get $columns)))
        (local.set $third (i32.add (local.get $second) (local.get $columns)))
        (local.set $fourth (i32.add (local.get $third) (local.get $columns)))
        (loop $columns_left
          (local.set $value (v128.load (local.get $input)))
          (local.set $sum1 (i32x4.add (local.get $sum1)
            (i32x4.dot_i16x8_s (local.get $value) (v128.load8x8_s (local.get $first)))))
          (local.set $sum2 (i32x4.add (local.get $sum2)
            (i32x4.dot_i16x8_s (local.get $value) (v128.load8x8_s (local.get $second)))))
          (local.set $sum3 (i32x4.add (local.get $sum3)
            (i32x4.dot_i16x8_s (local.get $value) (v128.load8x8_s (local.get $third)))))
          (local.set $sum4 (i32x4.add (local.get $sum4)
            (i32x4.dot_i16x8_s (local.get $value) (v128.load8x8_s (local.get $fourth)))))
          (local.set $input (i32.add (local.get $input) (i32.const 16)))
          (local.set $first (i32.add (local.get $first) (i32.const 8)))
          (local.set $second (i32.add (local.get $second) (i32.const 8)))
          (local.set $third (i32.add (local.get $third) (i32.const 8)))
          (local.set $fourth (i32.add (local.get $fourth) (i32.const 8)))
          (br_if $columns_left (i32.lt_u (local.get $first) (local.get $row_end))))
        (i32.store (local.get $out) (call $sum (local.get $sum1)))
        (i32.store offset=4 (local.get $out) (call $sum (local.get $sum2)))
        (i32.store offset=8 (local.get $out) (call $sum (local.get $sum3)))
        (i32.store offset=12 (local.get $out) (call $sum (local.get $sum4)))
        (local.set $out (i32.add (local.get $out) (i32.shl (local.get $rows) (i32.const 2))))
        (br_if $inputs_left (i32.lt_u (local.get $input) (local.get $inputs_end))))
      (local.set $matrix (local.get $fourth))
      (local.set $output (i32.add (local.get $output) (i32.const 16)))
      (br_if $rows_left (i32.lt_u (local.get $output) (local.get $rows_end))))))
